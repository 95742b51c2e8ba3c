import { pagesIn } from '../../entry'

export default pagesIn('pages/quorlin/leaderSupervision', {
  leaderInfo: { buttons: ['help'] },
  leaderSupervision: { pullDown: true, buttons: ['help', 'filter'] },
  leaderManageList: { pullDown: true, buttons: ['filter'] },
  supervisionPlansManage: { pullDown: true, buttons: ['help', 'filter'] },
  editSupervisionPlan: { buttons: ['help'] },
  supervisionPlanDetail: {},
  addSupervisionPlan: { pullDown: true, buttons: ['filter', '确定'] },
})
