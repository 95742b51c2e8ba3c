import { pagesIn } from '../../../entry'

export default pagesIn('pages/into/wmq/qualityFeedback', {
  qualityFeedback: { pullDown: true, buttons: ['添加'] },
  addQualityFeedback: {},
})
