/*
 * Registers one page with bar set to false and neither title nor buttons.
 */
import { pagesIn } from '../../../entry'

export default pagesIn('pages/into/wmq/scan', {
  index: { bar: false },
})
