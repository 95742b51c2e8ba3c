import { pagesIn } from '../../entry'

export default pagesIn('pages/quorlin/notices', {
  notice: { buttons: ['help'] },
  helper: { pullDown: true, buttons: ['help'] },
  helperList: { pullDown: true, buttons: ['help', { name: 'add', text: '' }] },
  commonProblem: { pullDown: true, buttons: ['filter', { name: 'add', text: '' }] },
  commonProblemAdd: { buttons: ['提交'] },
  helpAdd: { buttons: ['提交'] },
  noticesList: { pullDown: true, buttons: ['help'] },
})
