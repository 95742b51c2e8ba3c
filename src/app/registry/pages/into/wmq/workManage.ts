/*
 * Registers the work list, with its ticket scanning button, and a detail that takes a workTicket.
 */
import { pagesIn } from '../../../entry'

export default pagesIn('pages/into/wmq/workManage', {
  workManage: { title: '作业管理', pullDown: true, buttons: ['扫票'] },
  workManageDetail: { title: '作业单详情', example: 'workTicket=云配一票2026-12-0031' },
})
