/*
 * Registers the safety education pages under a prefix that starts with 'other/', which views.ts
 * serves from the files below /src/other.
 */
import { pagesIn } from '../../../../entry'

export default pagesIn('other/warningEducation/pages/safety', {
  safety: { title: '安全警示教育', pullDown: true, buttons: ['学习记录'], example: 'source=01' },
  detail: {
    title: '安全警示教育',
    example: 'other/warningEducation/pages/safety/safety > 杆塔作业失去保护高处坠落',
  },
  study: { title: '学习记录', pullDown: true },
})
