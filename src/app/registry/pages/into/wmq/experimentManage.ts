/*
 * Registers the pages that draw up trial orders. The selectApp example passes expOrder=9801 beside
 * expNumber=SJ0001, while the detail and edit pages get the SJ form as expOrder.
 */
import { pagesIn } from '../../../entry'

export default pagesIn('pages/into/wmq/experimentManage', {
  experimentManage: { title: '送检编制', pullDown: true, buttons: ['创建'] },
  experimentDetail: { title: '试验单详情', example: 'expOrder=SJ0002' },
  editExperiment: { title: '管理试验单', example: 'expOrder=SJ0001' },
  'views/selectApp': { title: '选择器具', example: 'expOrder=9801&expNumber=SJ0001', buttons: ['filter'] },
})
