/*
 * Registers the tool ledger, the overdue list and the editor; the two lists have pullDown, while
 * the editor takes an applianceId.
 */
import { pagesIn } from '../../../entry'

export default pagesIn('pages/into/wmq/applianceManage', {
  applianceManage: { title: '器具台账管理', buttons: ['新增'], pullDown: true },
  applianceExpOut: { title: '超期送检器具', pullDown: true },
  applianceEdit: { title: '器具编辑', example: 'applianceId=013000000000001' },
})
