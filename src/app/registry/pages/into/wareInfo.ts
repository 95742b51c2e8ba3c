/*
 * Registers tool and storeroom pages; four examples pass an id and three pass an item. Keys are
 * hyphenated except collection_form, and since a key ends the page path, evening out the spelling
 * would change the address.
 */
import { pagesIn } from '../../entry'

export default pagesIn('pages/into/wareInfo', {
  'intelligent-warehouse': { title: '智能库房环境监控', example: '' },
  'ware-info': { title: '器具信息', example: 'id=013000000000001' },
  'operate-require': { title: '器具使用要求', example: 'id=013000000000003' },
  'equip-bind': { title: '器具使用要求', example: '' },
  'scancode-testinfo': { title: '试验报告单', example: 'id=013000000000002' },
  'scancode-wareinfo': { title: '器具信息', example: 'id=013000000000004' },
  'appliances-delivery': { title: '领用出库', example: 'item=A2000000000000000000000000000005' },
  collection_form: { title: '归还入库', example: 'item=A2000000000000000000000000000005' },
  'appliances-detail': { title: '领用单详情', example: 'item=A2000000000000000000000000000005' },
  'equip-remind': { title: '工作器具管理', example: '' },
})
