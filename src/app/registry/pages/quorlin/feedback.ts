/*
 * Registers the feedback pages. The detail page gives its assign button as an object with empty
 * text instead of a plain name.
 */
import { pagesIn } from '../../entry'

export default pagesIn('pages/quorlin/feedback', {
  feedbackList: { title: '意见反馈', pullDown: true, buttons: ['filter', 'add'] },
  feedbackAdd: { title: '意见反馈', buttons: ['提交'] },
  detail: { title: '意见反馈详情', buttons: [{ name: 'assign', text: '' }], example: 'id=FB1' },
})
