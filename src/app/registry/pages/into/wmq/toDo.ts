import { pagesIn } from '../../../entry'

export default pagesIn('pages/into/wmq/toDo', {
  toDo: {},
})
