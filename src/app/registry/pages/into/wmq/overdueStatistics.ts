import { pagesIn } from '../../../entry'

export default pagesIn('pages/into/wmq/overdueStatistics', {
  overdueStatistics: {},
  'detect/detect': {},
  'ganzitaizhang/ganzitaizhang': {},
  'ganzitaizhang/ganzitaizhangdetail': {},
  'scrapped/scrapped': {},
})
