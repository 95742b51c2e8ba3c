/*
 * Registers the notice, help and common question pages; the two pages that add an entry are marked
 * as adviser.
 */
import { pagesIn } from '../../entry'

/**
 * Makes a button that has its name but no text: hidden('add') gives { name: 'add', text: '' },
 * while the plain 'help' beside it gets its sign.
 */
const hidden = (name: string) => ({ name, text: '' })

export default pagesIn('pages/quorlin/notices', {
  noticesList: { title: '电子公告', pullDown: true, buttons: ['help'] },
  notice: {
    title: '电子公告',
    buttons: ['help'],
    example: 'pages/quorlin/notices/noticesList > 关于开展冬季安全生产大检查的通知',
  },
  helper: {
    title: '使用帮助',
    pullDown: true,
    buttons: ['help', hidden('add'), hidden('filter')],
    example: 'type=0',
  },
  helperList: { title: '使用帮助', pullDown: true, buttons: ['help', hidden('add')] },
  commonProblem: { title: '常见问题', pullDown: true, buttons: ['filter', hidden('add')] },
  commonProblemAdd: { title: '常见问题新增', buttons: ['提交'], as: 'adviser' },
  helpAdd: { title: '帮助新增', buttons: ['提交'], as: 'adviser' },
})
