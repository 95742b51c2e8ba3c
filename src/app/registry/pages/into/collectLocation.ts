/*
 * Registers one storeroom detail page; the hyphen in its key is why the key is quoted.
 */
import { pagesIn } from '../../entry'

export default pagesIn('pages/into/collectLocation', {
  'collect-location': { title: '库房详情', example: '' },
})
