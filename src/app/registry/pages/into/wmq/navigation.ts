/*
 * Registers one safety tools page with pullDown set.
 */
import { pagesIn } from '../../../entry'

export default pagesIn('pages/into/wmq/navigation', {
  navigation: { title: '安全工器具', pullDown: true },
})
