import { pagesIn } from '../../../entry'

export default pagesIn('pages/into/wmq/applianceDetail', {
  applianceDetail: {},
  'report/reportList': { title: '试验报告' },
  'report/reportDetail': { title: '试验报告' },
  'views/bindSmartGrid/bindSmartGrid': {},
  'views/bindUser/bindUser': {},
})
