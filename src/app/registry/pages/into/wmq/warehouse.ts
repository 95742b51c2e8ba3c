import { pagesIn } from '../../../entry'

export default pagesIn('pages/into/wmq/warehouse', {
  warehouse: { pullDown: true },
  'detail/detail': { pullDown: true },
  'list/list': { pullDown: true },
})
