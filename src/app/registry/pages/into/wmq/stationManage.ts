import { pagesIn } from '../../../entry'

export default pagesIn('pages/into/wmq/stationManage', {
  stationManage: { pullDown: true },
  stationLbs: { pullDown: true },
  addStationLbs: {},
})
