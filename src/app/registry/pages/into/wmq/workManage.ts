import { pagesIn } from '../../../entry'

export default pagesIn('pages/into/wmq/workManage', {
  workManage: { pullDown: true, buttons: ['扫票'] },
  workManageDetail: {},
})
