import { pagesIn } from '../../../entry'

export default pagesIn('pages/into/wmq/need', {
  need: { pullDown: true },
  'detail/detail': { pullDown: true },
  'purchase/purchase': { pullDown: true },
})
