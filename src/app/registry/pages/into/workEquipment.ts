import { pagesIn } from '../../entry'

export default pagesIn('pages/into/workEquipment', {
  workList: {},
  'workAppliance/work-bind': {},
  'workAppliance/work-detail': {},
  'workAppliance/work-detail-TN': {},
  'workAppliance/appliances-collect': {},
  'workAppliance/appliances-detail': {},
  'workAppliance/appliances-form': {},
})
