/*
 * Registers one quality management page with a button for new entries.
 */
import { pagesIn } from '../../entry'

export default pagesIn('pages/into/qualityManage', {
  feedback: { title: '质量管理', buttons: ['新建'], example: '' },
})
