import { pagesIn } from '../../../entry'

export default pagesIn('pages/into/wmq/claimForm', {
  claimForm: { pullDown: true },
  claimFormDetail: {},
})
