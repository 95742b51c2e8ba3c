import { pagesIn } from '../../../../entry'

export default pagesIn('other/warningEducation/pages/safety', {
  safety: { buttons: ['学习记录'] },
  detail: { pullDown: true },
  study: { pullDown: true },
})
