/*
 * Registers the tool monitoring page, with a '菜单' button, for 'province'.
 */
import { pagesIn } from '../../entry'

export default pagesIn('pages/into/aqjAllocate', {
  aqjAllocate: { title: '安器具监控', buttons: ['菜单'], as: 'province', example: '' },
})
