import { pagesIn } from '../../entry'

export default pagesIn('pages/into/newExperiment', {
  'new-experiment': {},
  'storeSelect/store-select': {},
  'storeSelect/experiment-enter': {},
  'storeSelect/new-detail': {},
})
