/*
 * Registers the query and statistics pages, grouped by subject in subfolders. Several subjects
 * come as a pair: a query page with help and filter, such as car/carCount, and a list page with
 * pullDown, such as car/carList. Pages are marked as leader except dailyCount/dailyQuery,
 * planCount/planQueryListNew and ticket/ticketDetails, which carry no mark.
 */
import { pagesIn } from '../../entry'

/**
 * Many examples open a page with type and dateIndex, but a type number has no meaning apart from
 * its page: siteControl, sceneCount and groudCount are all shown with type=1, while jobAccounting
 * has 12 and wholeDailyCount has 7. The jobAccounting example also narrows the count to a group by
 * groupId and groupName. The ticketDetails example passes the ticket itself as JSON in
 * ticketDetail_data, with its field names in capitals, so it needs no list opened first.
 */
export default pagesIn('pages/quorlin/count', {
  'car/carCount': { title: '车辆查询', buttons: ['help', 'filter'], as: 'leader' },
  'car/carList': { title: '外来车辆查询', pullDown: true, as: 'leader' },
  'contractorCount/contractorCount': {
    title: '承包商(队伍)查询',
    buttons: ['help', 'filter'],
    as: 'leader',
  },
  'contractorCount/contractorCountList': {
    title: '承包商(队伍)查询',
    buttons: ['filter'],
    example: 'pageType=1&POOL=WORKING',
    as: 'leader',
  },
  'dailyCount/dailyQuery': { title: '作业查询', pullDown: true, buttons: ['help', 'filter'] },
  'dailyCount/jobAccounting': {
    title: '作业统计',
    buttons: ['help', 'filter'],
    example: 'type=12&dateIndex=0&groupId=B0000000000000000000000000000001&groupName=云溪供电公司',
    as: 'leader',
  },
  'dailyCount/wholeDailyCount': {
    title: '作业统计',
    buttons: ['help', 'filter'],
    example: 'type=7&dateIndex=0',
    as: 'leader',
  },
  'dailyScene/dailySceneCount': {
    title: '作业现场查询',
    buttons: ['help', 'filter'],
    as: 'leader',
  },
  'homeCount/homeTotalCount': {
    title: '作业总数',
    buttons: ['help', 'filter'],
    example: 'type=0&dateIndex=0',
    as: 'leader',
  },
  'homeCount/siteControl': {
    title: '计划到岗现场数',
    buttons: ['help', 'filter'],
    example: 'type=1&dateIndex=0&switchArriveValue=1&riskType=2',
    as: 'leader',
  },
  'homeCount/siteControl-illegal': {
    title: '到岗发现违章数',
    buttons: ['help', 'filter'],
    example: 'type=2&dateIndex=1&switchArriveValue=1',
    as: 'leader',
  },
  'illegal/illegalCount': { title: '违章查询', buttons: ['help', 'filter'], as: 'leader' },
  'illegal/illegalQueryList': {
    title: '检查记录',
    pullDown: true,
    buttons: ['filter'],
    as: 'leader',
  },
  'inspectCount/inspectCount': {
    title: '检查计划查询',
    buttons: ['help', 'filter'],
    as: 'leader',
  },
  'loginCount/loginAccounting': { title: '登录统计', buttons: ['help'], as: 'leader' },
  'loginCount/loginAccountingDetail': {
    title: '登录明细',
    pullDown: true,
    buttons: ['help'],
    as: 'leader',
  },
  'perception/sceneCount': {
    title: '现场感知',
    buttons: ['help', 'filter'],
    example: 'type=1&dateIndex=0',
    as: 'leader',
  },
  'perception/groudCount': {
    title: '地线感知',
    buttons: ['help', 'filter'],
    example: 'type=1&dateIndex=0',
    as: 'leader',
  },
  'perception/videoLzCount': {
    title: '视频履责统计',
    buttons: ['help', 'filter'],
    as: 'leader',
  },
  'planCount/planCountQuery': {
    title: '作业计划查询',
    buttons: ['help', 'filter'],
    as: 'leader',
  },
  'planCount/planQueryListNew': { title: '作业计划查询', pullDown: true, buttons: ['filter'] },
  'rankCount/rankCount': { title: '排行榜', buttons: ['help', 'filter'], as: 'leader' },
  'ticket/ticketCountQuery': { title: '工作票查询', buttons: ['help', 'filter'], as: 'leader' },
  'ticket/ticketDetails': {
    title: '工作票详情',
    example: 'ticketDetail_data={"ID":"GZP1","TICKET_NO":"云低票2026-12-0117","STATUS":"待终结"}',
  },
  'ticket/tickQueryList': {
    title: '工作票查询',
    pullDown: true,
    buttons: ['help', 'filter'],
    as: 'leader',
  },
})
