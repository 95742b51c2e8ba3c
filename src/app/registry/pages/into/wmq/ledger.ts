import { pagesIn } from '../../../entry'

export default pagesIn('pages/into/wmq/ledger', {
  ledger: { pullDown: true, buttons: ['help', 'filter'] },
})
