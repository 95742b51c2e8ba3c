/*
 * Registers the pages around a day's work: planning it, picking its risks and people, running it
 * and having it audited. A planId ties many of them together, as the examples show. The two
 * workFlow pages are instead reached by clicks from pages/comm/home, and the audit lists are
 * marked as auditor.
 */
import { pagesIn } from '../../entry'

/**
 * digitalTerminal and digitalwork each have a button named for the other and share one planId in
 * their examples, so a change to one should be tried from both sides. The pages starting with
 * dailyAdd pick parts for a plan: dailyAddShowRiskProcess takes a JSON array in paramet, whose
 * proceduresIds hold ids such as G1, and dailyAddSelRiskDetail takes one such id by itself.
 */
export default pagesIn('pages/quorlin/daily', {
  dailyAddNew: { title: '作业新增', buttons: ['help'] },
  dailyBindCamera: { title: '摄像头绑定', example: 'planId=A1000000000000000000000000000008', as: 'worker1' },
  dailyPlanning: { title: '作业计划编制', buttons: ['help', 'filter'] },
  infoIdentify: {
    title: '当日作业',
    example: 'personId=P0000000000000000000000000000001&pageIndex=0&selTab=1&name=周明远',
    buttons: ['help', 'filter'],
  },
  planTemplate: { title: '作业计划模板库', example: '', buttons: ['删除', '确定'] },
  modifyTeam: { title: '作业人员修改', example: 'planId=A1000000000000000000000000000001' },
  workFlow_zq: { title: '班组管控', buttons: ['help', 'day', 'risks'], example: 'pages/comm/home > 开工' },
  workFlow_pkd: { title: '票卡单', example: 'pages/comm/home > 票卡单' },
  digitalTerminal: {
    title: '数字终端准备',
    buttons: ['help', 'toTerminalWork'],
    example: 'planId=A2000000000000000000000000000005',
  },
  digitalwork: {
    title: '数字终端作业',
    pullDown: true,
    buttons: ['help', 'toTerminalPreparation'],
    example: 'planId=A2000000000000000000000000000005',
  },
  dailySearchMap: { title: '作业信息', example: 'planId=A2000000000000000000000000000002' },
  dailyDetails: {
    title: '作业信息',
    buttons: ['help', 'more'],
    example: 'planId=A2000000000000000000000000000002&isToday=1',
  },
  dailySearch: { title: '日作业搜索', example: 'keyword=云溪', pullDown: true, buttons: ['help', 'filter'] },
  dailySearchRelationNew: {
    title: '关联日作业',
    pullDown: true,
    buttons: ['filter', '确定'],
    example: 'type=1',
    as: 'supervisor',
  },
  ticketRelation: {
    title: '关联票卡单',
    pullDown: true,
    buttons: ['help', 'filter', '确定'],
    example: 'planId=A1000000000000000000000000000004',
  },
  dailyVideoPlay: { title: '查看视频' },
  dailyCheckList: { title: '作业审核列表', pullDown: true, buttons: ['已审核'], as: 'auditor' },
  dailyCheckResultList: { title: '已审核作业', buttons: ['help'], as: 'auditor' },
  enclosure: { title: '围栏绘制' },
  dailyAddSelRiskProcess: { title: '风险工序选择', buttons: ['filter', '确定'] },
  dailyAddNewSelProjectNum: { title: '工程编号', buttons: ['filter', '保存'] },
  dailyAddShowRiskProcess: {
    title: '风险工序',
    buttons: ['添加', '确定'],
    example: 'paramet=[{"effectiveTime":"2026-01-05 00:00:00","riskLevel":3,"proceduresIds":["G1"]}]',
  },
  dailyAddSelRiskDetail: { title: '工序查看', example: 'id=G1' },
})
