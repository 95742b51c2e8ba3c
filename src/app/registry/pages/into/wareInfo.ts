import { pagesIn } from '../../entry'

export default pagesIn('pages/into/wareInfo', {
  'intelligent-warehouse': {},
  'ware-info': {},
  'operate-require': {},
  'equip-bind': {},
  'scancode-testinfo': {},
  'scancode-wareinfo': {},
  'appliances-delivery': {},
  collection_form: {},
  'appliances-detail': {},
  'equip-remind': {},
})
