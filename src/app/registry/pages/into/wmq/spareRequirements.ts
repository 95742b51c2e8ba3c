/*
 * Registers the pages for spare tool requests, from creation and audit through binding accounts to
 * the goods received. The id is not of one form throughout: audit's example has 7702, while
 * detail's has XQ0001 beside a needtype, so an id copied from one example may not suit another
 * page.
 */
import { pagesIn } from '../../../entry'

export default pagesIn('pages/into/wmq/spareRequirements', {
  spareRequirements: { title: '需求单管理', pullDown: true, buttons: ['新增'] },
  'audit/audit': { title: '计划编制-审核', pullDown: true, example: 'id=7702', as: 'leader' },
  'commodity/commodity': { title: '计划-电商商品' },
  'create/create': { title: '创建需求', example: 'type=0' },
  'detail/detail': { title: '需求明细', pullDown: true, example: 'id=XQ0001&needtype=0' },
  'newProduct/newProduct': { title: '计划-添加器具-新品', example: 'id=7705' },
  'select/select': { title: '创建需求单', example: 'id=7702&expCenterId=S1' },
  'stats/stats': { title: '需求单统计', example: '' },
  'users/users': { title: '绑定账号', pullDown: true, example: 'order=7702&info={"needDetailId":"7702-1"}' },
  'warehousingDetail/warehousingDetail': {
    title: '计划编制-班组入库明细',
    pullDown: true,
    example: 'id=7703',
  },
})
