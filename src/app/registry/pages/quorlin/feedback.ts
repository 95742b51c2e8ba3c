import { pagesIn } from '../../entry'

export default pagesIn('pages/quorlin/feedback', {
  feedbackList: { pullDown: true, buttons: ['filter', 'add'] },
  feedbackAdd: { buttons: ['提交'] },
  detail: { buttons: [{ name: 'add', text: '' }] },
})
