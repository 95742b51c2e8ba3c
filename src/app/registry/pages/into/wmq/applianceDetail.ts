/*
 * Registers the tool detail page with its report and binding pages. A key with slashes reaches
 * into subfolders: 'report/reportList' gives pages/into/wmq/applianceDetail/report/reportList, the
 * address from which the reportDetail example starts.
 */
import { pagesIn } from '../../../entry'

export default pagesIn('pages/into/wmq/applianceDetail', {
  applianceDetail: { title: '器具详情', buttons: ['编辑'], example: 'applianceId=013000000000013' },
  'report/reportList': { title: '试验报告', example: 'id=013000000000001' },
  'report/reportDetail': {
    title: '试验报告',
    example: 'pages/into/wmq/applianceDetail/report/reportList?id=013000000000001 > 试验单号',
  },
  'views/bindSmartGrid/bindSmartGrid': {
    title: '绑定Ostrel芯标签',
    example: 'applianceId=013000000000001',
  },
  'views/bindUser/bindUser': { title: '绑定用户', example: 'applianceId=013000000000001' },
})
