/*
 * Registers the pages that sit directly in the quorlin folder, while its subfolders have
 * registrations of their own. Examples pass an id, a JSON object or a click path, and the JSON
 * travels under a name that depends on the page: params for checkRecord, paramet for
 * lookCheckRecord.
 */
import { pagesIn } from '../entry'

/**
 * Buttons mix two kinds of name: 'help' stands for a sign, while a word such as '确定' is itself the
 * text shown.
 */
export default pagesIn('pages/quorlin', {
  videoPage: { title: '播放文件' },
  locationH5: { bar: false },
  existIssue: { title: '存在问题', example: 'id=Q0A7000000000000000000000000000004' },
  checkRecord: {
    title: '检查记录',
    pullDown: true,
    buttons: ['help', 'filter', 'scope'],
    example: 'params={"begin":"2020-01-01"}',
    as: 'supervisor',
  },
  checkRecordList: { title: '检查记录', pullDown: true, buttons: ['filter', 'scope'], as: 'supervisor' },
  lookCheckRecord: {
    title: '查看检查记录',
    buttons: ['help'],
    example: 'paramet={"id":"A7000000000000000000000000000004"}',
  },
  riskQueryTable: { title: '风险库', pullDown: true, buttons: ['help', 'filter'] },
  allMenu_tab_zq: { title: '工作台', buttons: ['help', '编辑'] },
  illegalClauseNew: { buttons: ['help', 'filter', '确定'] },
  myBusiness_zq: { title: '我的待办', pullDown: true },
  offLine_myBusiness_zq: { title: '离线版', buttons: ['help'] },
  myBusiness_zq_tab: { title: '我的待办', pullDown: true, buttons: ['help', '已发起'] },
  locationKV: { title: '附近作业' },
  myBusiness_zq_tab_submitted: { title: '已发起' },
  myBusiness_zq_tab_detail: {
    title: '详情',
    example: 'pages/quorlin/myBusiness_zq_tab_submitted > 查看详细',
  },
})
