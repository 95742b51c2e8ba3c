/*
 * Registers the duty and supervision record pages. Three of them have buttons but no title here,
 * and two take a type or pageType in the query.
 */
import { pagesIn } from '../../entry'

export default pagesIn('pages/quorlin/onDuty', {
  dealDutyPlan: { buttons: ['help', 'more'], as: 'supervisor' },
  leaderRecordAdd: { buttons: ['help'], example: 'type=3', as: 'leader' },
  addDutyQuestion: { buttons: ['help', '保存'], example: 'pageType=1', as: 'supervisor' },
  findProblem: { title: '发现问题', buttons: ['help'] },
  leaderRecordManager: { title: '督导记录管理', pullDown: true, buttons: ['help', 'filter'], as: 'leader' },
})
