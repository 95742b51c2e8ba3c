/*
 * Registers one page for choosing a location.
 */
import { pagesIn } from '../../entry'

export default pagesIn('pages/quorlin/vqMap', {
  vqSelLocation: { title: '地理位置选择' },
})
