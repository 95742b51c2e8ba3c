/*
 * Registers the quality and lifespan monitor with three detail pages, all four marked as province;
 * newProduct alone has a menu button.
 */
import { pagesIn } from '../../entry'

export default pagesIn('pages/into/productAnalysis', {
  newProduct: { title: '质量寿命监控', buttons: ['菜单'], as: 'province', example: '' },
  qualityDetail: { title: '流转中详情', as: 'province', example: '' },
  handoverDetail: { title: '新品交接详情', as: 'province', example: '' },
  detailList: { title: '使用行为分析详情', as: 'province', example: '' },
})
