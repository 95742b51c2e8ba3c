import { pagesIn } from '../../../entry'

export default pagesIn('pages/into/wmq/warehouse', {
  warehouse: { title: '库房管理', buttons: ['库房采集'], pullDown: true },
  'detail/detail': { title: '库房详情', pullDown: true, example: 'id=5001' },
  'list/list': { title: '库房列表', pullDown: true, example: 'action=2' },
})
