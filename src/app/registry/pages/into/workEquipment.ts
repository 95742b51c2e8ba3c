/*
 * Registers the pages for tools tied to work tickets; four of the examples are click paths from
 * workList. Two pages share the ticket detail title: work-detail is reached by clicks, while
 * work-detail-TN takes a JSON item with the ticket's number and status.
 */
import { pagesIn } from '../../entry'

export default pagesIn('pages/into/workEquipment', {
  workList: { title: '作业器具管理', example: '' },
  'workAppliance/work-bind': { title: '器具绑定', example: 'pages/into/workEquipment/workList > 绑定器具' },
  'workAppliance/work-detail': { title: '工作票详情', example: 'pages/into/workEquipment/workList > 查看' },
  'workAppliance/work-detail-TN': {
    title: '工作票详情',
    example: 'item={"ticketNo":"云配一票2026-12-0031","status":"WAIT_END"}',
  },
  'workAppliance/appliances-collect': {
    title: '领用出库',
    example: 'pages/into/workEquipment/workList > 领用出库',
  },
  'workAppliance/appliances-detail': { title: '领用单详情', example: 'item=LY2' },
  'workAppliance/appliances-form': {
    title: '归还入库',
    example: 'pages/into/workEquipment/workList > 已开工 > 归还入库',
  },
})
