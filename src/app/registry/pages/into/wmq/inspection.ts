import { pagesIn } from '../../../entry'

export default pagesIn('pages/into/wmq/inspection', {
  inspection: { pullDown: true, buttons: ['创建'] },
  inspectionDetail: {},
})
