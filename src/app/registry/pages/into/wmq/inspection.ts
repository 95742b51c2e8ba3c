/*
 * Registers an inspection list and its detail, which the example reaches by tapping an order
 * number in the list.
 */
import { pagesIn } from '../../../entry'

export default pagesIn('pages/into/wmq/inspection', {
  inspection: { title: '巡视管理', pullDown: true, buttons: ['创建'] },
  inspectionDetail: {
    title: '巡视详情',
    example: 'pages/into/wmq/inspection/inspection > 巡视单号',
  },
})
