/*
 * Registers the tool management page, a user page and a detail page that takes a type.
 */
import { pagesIn } from '../../../entry'

export default pagesIn('pages/into/wmq/listMan', {
  listMan: { title: '安全工器具管理 ' },
  userInfo: { title: '登入用户' },
  'outsourceStateDetail/outsourceStateDetail': { title: '', example: 'type=yesUse' },
})
