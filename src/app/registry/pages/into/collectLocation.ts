import { pagesIn } from '../../entry'

export default pagesIn('pages/into/collectLocation', {
  'collect-location': {},
})
