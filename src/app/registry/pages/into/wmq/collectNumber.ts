import { pagesIn } from '../../../entry'

export default pagesIn('pages/into/wmq/collectNumber', {
  addCollectNumber: {},
  collectNumberDetail: { title: '领用单管理', example: 'collectNumber=LY5001' },
  collectNumber: { pullDown: true, buttons: ['创建'] },
  'collectNumberStat/collectNumberStat': {},
  'views/selectApp': {},
  'views/selectStation': { buttons: ['确定'] },
})
