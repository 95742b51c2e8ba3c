import { pagesIn } from '../../../entry'

export default pagesIn('pages/into/wmq/experimentManage', {
  experimentManage: { pullDown: true, buttons: ['创建'] },
  experimentDetail: {},
  editExperiment: {},
  'views/selectApp': { buttons: ['filter'] },
})
