/*
 * Registers one detail page whose example query carries a company name.
 */
import { pagesIn } from '../../entry'

export default pagesIn('pages/into/chartsDetail', {
  chartsDetail: { title: '详情页', as: 'province', example: 'companyName=云溪供电公司' },
})
