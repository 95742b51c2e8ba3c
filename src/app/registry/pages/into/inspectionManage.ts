import { pagesIn } from '../../entry'

export default pagesIn('pages/into/inspectionManage', {
  inspectionManage: {},
  'conclude/inspection-conclude': {},
  'manage/inspectionStoreList': {},
  'manage/inspectionCreate': {},
  'manage/inspection-begin': {},
  'supple/inspection-supple': {},
})
