/*
 * Registers the pages for leaders' supervision plans, all marked as leader. Two ids run through
 * the examples: leaderId goes to leaderInfo, supervisionPlansManage and addSupervisionPlan, while
 * projectId goes to editSupervisionPlan and supervisionPlanDetail. The edit page also takes an
 * operType and has no title here.
 */
import { pagesIn } from '../../entry'

export default pagesIn('pages/quorlin/leaderSupervision', {
  leaderInfo: {
    title: '领导信息',
    buttons: ['help'],
    example: 'leaderId=A4000000000000000000000000000001',
    as: 'leader',
  },
  leaderSupervision: { title: '督导计划管理', pullDown: true, buttons: ['help', 'filter'], as: 'leader' },
  leaderManageList: { title: '选择督导领导', pullDown: true, buttons: ['filter'], as: 'leader' },
  supervisionPlansManage: {
    title: '督导计划管理',
    pullDown: true,
    buttons: ['help', 'filter'],
    example: 'leaderId=A4000000000000000000000000000001',
    as: 'leader',
  },
  editSupervisionPlan: {
    buttons: ['help'],
    example: 'operType=1&projectId=A5000000000000000000000000000001',
    as: 'leader',
  },
  supervisionPlanDetail: {
    title: '督导计划详情',
    example: 'projectId=A5000000000000000000000000000002',
    as: 'leader',
  },
  addSupervisionPlan: {
    title: '添加督导计划',
    pullDown: true,
    buttons: ['filter', '确定'],
    example: 'dealType=0&leaderId=A4000000000000000000000000000001',
    as: 'leader',
  },
})
