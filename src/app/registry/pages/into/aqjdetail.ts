import { pagesIn } from '../../entry'

export default pagesIn('pages/into/aqjdetail', {
  aqjdetail: {},
  'DistributionRecordView/DistributionRecordView': {},
})
