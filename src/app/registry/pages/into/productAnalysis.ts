import { pagesIn } from '../../entry'

export default pagesIn('pages/into/productAnalysis', {
  newProduct: {},
  qualityDetail: {},
  handoverDetail: {},
  detailList: {},
})
