/*
 * Registers the claim list and its detail, which takes an id.
 */
import { pagesIn } from '../../../entry'

export default pagesIn('pages/into/wmq/claimForm', {
  claimForm: { title: '申领单', pullDown: true },
  claimFormDetail: { title: '申领单明细', example: 'id=7703' },
})
