/*
 * Registers the feedback list and the form that adds feedback for the tool given by applianceId.
 */
import { pagesIn } from '../../../entry'

export default pagesIn('pages/into/wmq/qualityFeedback', {
  qualityFeedback: { title: '质量反馈', pullDown: true, buttons: ['添加'] },
  addQualityFeedback: { title: '添加质量反馈', example: 'applianceId=013000000000007' },
})
