import { pagesIn } from '../../../entry'

export default pagesIn('pages/into/wmq/experimentExpCenter', {
  experimentManage: {},
  experimentDetail: {},
})
