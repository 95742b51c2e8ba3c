import { pagesIn } from '../../../entry'

export default pagesIn('pages/into/wmq/listMan', {
  listMan: {},
  userInfo: {},
  'outsourceStateDetail/outsourceStateDetail': { title: '' },
})
