import { pagesIn } from '../../entry'

export default pagesIn('pages/into/aqjHomeJumpPage', {
  planMore: {},
  scrapMore: {},
  overdueMore: {},
  factoryMore: {},
  planList: {},
})
