/*
 * Registers the overdue statistics with the lists of tools not sent for trial and not scrapped,
 * plus a terminal ledger whose detail takes a categoryId.
 */
import { pagesIn } from '../../../entry'

export default pagesIn('pages/into/wmq/overdueStatistics', {
  overdueStatistics: { title: '超期器具统计', example: '' },
  'detect/detect': { title: '超期未送检', example: '' },
  'ganzitaizhang/ganzitaizhang': { title: '感知终端台账', example: '' },
  'ganzitaizhang/ganzitaizhangdetail': { title: '感知终端台账', example: 'categoryId=102' },
  'scrapped/scrapped': { title: '过期未报废', example: '' },
})
