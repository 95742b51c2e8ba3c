import { pagesIn } from '../../../entry'

export default pagesIn('pages/into/wmq/navigation', {
  navigation: { pullDown: true },
})
