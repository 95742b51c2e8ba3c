import { pagesIn } from '../../entry'

export default pagesIn('pages/quorlin/smartLock', {
  menu_lock: {},
  addDoor: {},
  gmList: { buttons: ['help', 'filter'] },
  gmDetail: {},
  lockDetail: {},
})
