/*
 * Registers a history page and the record detail behind it; the second example is a click path
 * that starts at the first page's own address.
 */
import { pagesIn } from '../../entry'

export default pagesIn('pages/into/aqjdetail', {
  aqjdetail: {
    title: '历史履历',
    as: 'province',
    example: 'aqjId=013000000000003&fcType=安全带&fcSpec=全身式',
  },
  'DistributionRecordView/DistributionRecordView': {
    title: '配发记录详情',
    as: 'province',
    example: 'pages/into/aqjdetail/aqjdetail?aqjId=013000000000003 > 配发记录 > 查看',
  },
})
