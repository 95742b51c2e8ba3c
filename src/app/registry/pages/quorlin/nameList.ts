/*
 * Registers the blacklists and negative lists of people and firms, all with pullDown and all
 * marked as supervisor. The pages behind the lists take differently spelled parameters: PERSON_ID
 * inside a JSON item for numsList, itemID for popupList and DATA_ID for enterpriseNegativeDetail.
 */
import { pagesIn } from '../../entry'

export default pagesIn('pages/quorlin/nameList', {
  personBlackList: {
    title: '人员黑名单',
    pullDown: true,
    buttons: ['help', 'filter'],
    as: 'supervisor',
  },
  numsList: {
    title: '查看违章记录',
    pullDown: true,
    buttons: ['help'],
    example: 'item={"PERSON_ID":"P0000000000000000000000000000011"}',
    as: 'supervisor',
  },
  enterpriseBlacklist: {
    title: '企业黑名单',
    pullDown: true,
    buttons: ['help', 'filter'],
    as: 'supervisor',
  },
  popupList: { title: '操作日志', pullDown: true, example: 'itemID=N1', as: 'supervisor' },
  personNegative: {
    title: '人员负面清单',
    pullDown: true,
    buttons: ['help', 'filter'],
    as: 'supervisor',
  },
  enterpriseNegative: {
    title: '企业负面清单',
    pullDown: true,
    buttons: ['help', 'filter'],
    as: 'supervisor',
  },
  enterpriseNegativeDetail: {
    title: '负面清单详情',
    pullDown: true,
    buttons: ['help'],
    example: 'DATA_ID=K1',
    as: 'supervisor',
  },
})
