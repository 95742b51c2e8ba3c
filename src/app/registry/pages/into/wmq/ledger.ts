/*
 * Registers one ledger overview page with pullDown, help and filter.
 */
import { pagesIn } from '../../../entry'

export default pagesIn('pages/into/wmq/ledger', {
  ledger: { title: '台账概况', pullDown: true, buttons: ['help', 'filter'], example: '' },
})
