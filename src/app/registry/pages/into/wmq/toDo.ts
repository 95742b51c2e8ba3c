/*
 * Registers one to-do page with nothing but a title.
 */
import { pagesIn } from '../../../entry'

export default pagesIn('pages/into/wmq/toDo', {
  toDo: { title: '待办事项' },
})
