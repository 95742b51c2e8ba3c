/*
 * Registers the storeroom pages. The detail example starts at list/list with action=2 and goes on
 * by a tap on a storeroom.
 */
import { pagesIn } from '../../../entry'

export default pagesIn('pages/into/wmq/warehouse', {
  warehouse: { title: '库房管理', buttons: ['库房采集'], pullDown: true },
  'detail/detail': {
    title: '库房详情',
    pullDown: true,
    example: 'pages/into/wmq/warehouse/list/list?action=2 > 配电一班1号库房',
  },
  'list/list': { title: '库房列表', pullDown: true, example: 'action=2' },
})
