/*
 * Registers the inspection pages, from the list through handling and re-inspection to the
 * concluded detail. Examples come in two forms: a query for the address, or a click path from
 * inspectionManage with steps parted by ' > '. Two of the queries carry a JSON object as their
 * value.
 */
import { pagesIn } from '../../entry'

export default pagesIn('pages/into/inspectionManage', {
  inspectionManage: { title: '巡检管理', example: '' },
  'conclude/inspection-conclude': {
    title: '办结详情',
    example: 'pages/into/inspectionManage/inspectionManage > 已办结 > 配电一班4号库房',
  },
  'manage/inspectionStoreList': {
    title: '巡检管理',
    example: 'pages/into/inspectionManage/inspectionManage > 配电一班',
  },
  'manage/inspectionCreate': { title: '巡检办理', example: 'id=5001' },
  'manage/inspection-begin': { title: '巡检办理', example: 'stationlist={"stationId":"5001"}' },
  'supple/inspection-supple': { title: '补检', example: 'item={"stationId":"5001"}' },
})
