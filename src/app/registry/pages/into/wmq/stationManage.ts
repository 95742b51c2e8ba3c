/*
 * Registers the smart storeroom page and the collection pages; addStationLbs gets id, name and
 * code in its query.
 */
import { pagesIn } from '../../../entry'

export default pagesIn('pages/into/wmq/stationManage', {
  stationManage: { title: '智能库房', pullDown: true },
  stationLbs: { title: '库房采集', pullDown: true },
  addStationLbs: { title: '库房采集', example: 'id=5001&name=配电一班1号库房&code=KF0001' },
})
