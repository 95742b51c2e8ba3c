import { pagesIn } from '../../../entry'

export default pagesIn('pages/into/wmq/applianceManage', {
  applianceManage: { pullDown: true },
  applianceExpOut: { pullDown: true },
  applianceEdit: {},
})
