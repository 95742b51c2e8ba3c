/*
 * Registers the pages of a separate portal, with one shared object as the entry for every path. In
 * views.ts, viewOf answers this prefix with ForeignPage before it looks for any file.
 */
import { pagesIn } from '../entry'

// A portal with a service of its own.
const portal = { title: '安全教育' }
export default pagesIn('pelk-safety-home/pages', {
  'home/home': portal,
  'search/safe_search': portal,
  'search/safe_select': portal,
  'detail/detail': portal,
  'detail/ping_my': portal,
  'detail/ping_list': portal,
  'detail/upload': portal,
  'notice/notice': portal,
  'center/xinghuo': portal,
  'center/yanru': portal,
  'center/yanru-detail': portal,
  'center/yanru-jiaoliu': portal,
})
