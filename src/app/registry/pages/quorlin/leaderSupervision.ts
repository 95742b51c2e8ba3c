import { pagesIn } from '../../entry'

export default pagesIn('pages/quorlin/leaderSupervision', {
  leaderInfo: { title: '领导信息', buttons: ['help'] },
  leaderSupervision: { title: '督导计划管理', pullDown: true, buttons: ['help', 'filter'] },
  leaderManageList: { title: '选择督导领导', pullDown: true, buttons: ['filter'] },
  supervisionPlansManage: { title: '督导计划管理', pullDown: true, buttons: ['help', 'filter'] },
  editSupervisionPlan: { buttons: ['help'] },
  supervisionPlanDetail: { title: '督导计划详情' },
  addSupervisionPlan: { title: '添加督导计划', pullDown: true, buttons: ['filter', '确定'] },
})
