import { pagesIn } from '../../entry'

export default pagesIn('pages/into/listMan', {
  listMan: {},
})
