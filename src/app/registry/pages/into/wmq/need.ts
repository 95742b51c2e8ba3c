/*
 * Registers the purchasing list and two detail pages: one takes a JSON item, the other plain ebeln
 * and org values.
 */
import { pagesIn } from '../../../entry'

export default pagesIn('pages/into/wmq/need', {
  need: { title: '采购信息', pullDown: true },
  'detail/detail': {
    title: '采购-需求汇总单明细',
    pullDown: true,
    example: 'item={"id":"HZ0001","buyName":"一季度备品"}',
  },
  'purchase/purchase': {
    title: '采购-采购单明细',
    pullDown: true,
    example: 'ebeln=4500000002&org=云溪供电公司',
  },
})
