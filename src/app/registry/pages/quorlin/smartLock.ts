/*
 * Registers the smart lock menu with its door and lock pages; the two detail pages take an id.
 */
import { pagesIn } from '../../entry'

export default pagesIn('pages/quorlin/smartLock', {
  menu_lock: { title: '智能锁' },
  addDoor: { title: '添加柜门' },
  gmList: { title: '柜门列表', buttons: ['help', 'filter'] },
  gmDetail: { title: '柜门详情', example: 'id=D1' },
  lockDetail: { title: '锁详情', example: 'id=L1' },
})
