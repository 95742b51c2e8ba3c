import { pagesIn } from '../../../entry'

export default pagesIn('pages/into/wmq/spareRequirements', {
  spareRequirements: { pullDown: true, buttons: ['新增'] },
  'audit/audit': { pullDown: true },
  'commodity/commodity': {},
  'create/create': {},
  'detail/detail': { pullDown: true },
  'newProduct/newProduct': {},
  'select/select': {},
  'stats/stats': { title: '需求单统计', example: '' },
  'users/users': { pullDown: true },
  'warehousingDetail/warehousingDetail': { pullDown: true },
})
