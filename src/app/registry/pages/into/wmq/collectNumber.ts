/*
 * Registers the pages for withdrawal orders, from creating and listing them to picking a storeroom
 * and tools. The selectApp example needs both the order's collectNumber and a stationId.
 */
import { pagesIn } from '../../../entry'

export default pagesIn('pages/into/wmq/collectNumber', {
  addCollectNumber: { title: '创建领用单' },
  collectNumberDetail: { title: '领用单管理', example: 'collectNumber=LY5001' },
  collectNumber: { title: '领用单', pullDown: true, buttons: ['创建'] },
  'collectNumberStat/collectNumberStat': { title: '使用管理-领用单', example: '' },
  'views/selectApp': { title: '选择器具', example: 'collectNumber=LY5001&stationId=5001' },
  'views/selectStation': { title: '选择库房', buttons: ['确定'] },
})
