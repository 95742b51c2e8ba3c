/*
 * Registers a trial list and its detail, both marked as leader; their keys also occur under
 * experimentManage, so the folder tells them apart.
 */
import { pagesIn } from '../../../entry'

export default pagesIn('pages/into/wmq/experimentExpCenter', {
  experimentManage: { title: '试验管理', as: 'leader' },
  experimentDetail: { title: '试验单详情', example: 'expOrder=SJ0002', as: 'leader' },
})
