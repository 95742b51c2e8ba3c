import { pagesIn } from '../../entry'

export default pagesIn('pages/into/periodicExperiment', {
  backlogList: { buttons: ['新建'] },
  'equipProcess/storeList': {},
  'equipProcess/store-delivery': {},
  'equipProcess/conclude-detail': {},
  'equipProcess/test-warehouse': {},
  'equipProcess/new-store': {},
})
