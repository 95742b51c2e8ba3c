/*
 * Registers one overview page of safety tools, with a menu button.
 */
import { pagesIn } from '../../entry'

export default pagesIn('pages/into/listMan', {
  listMan: { title: '安器具总览 ', buttons: ['菜单'], example: '' },
})
