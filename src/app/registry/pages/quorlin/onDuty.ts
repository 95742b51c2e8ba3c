import { pagesIn } from '../../entry'

export default pagesIn('pages/quorlin/onDuty', {
  dealDutyPlan: { buttons: ['help', 'more'] },
  leaderRecordAdd: { buttons: ['help'] },
  addDutyQuestion: { buttons: ['help', '保存'] },
  findProblem: { buttons: ['help'] },
  leaderRecordManager: { pullDown: true, buttons: ['help', 'filter'] },
})
