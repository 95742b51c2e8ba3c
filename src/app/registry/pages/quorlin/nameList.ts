import { pagesIn } from '../../entry'

export default pagesIn('pages/quorlin/nameList', {
  personBlackList: { pullDown: true, buttons: ['help', 'filter'] },
  numsList: { pullDown: true, buttons: ['help'] },
  enterpriseBlacklist: { pullDown: true, buttons: ['help', 'filter'] },
  popupList: { pullDown: true },
  personNegative: { pullDown: true, buttons: ['help', 'filter'] },
  enterpriseNegative: { pullDown: true, buttons: ['help', 'filter'] },
  enterpriseNegativeDetail: { pullDown: true, buttons: ['help'] },
})
