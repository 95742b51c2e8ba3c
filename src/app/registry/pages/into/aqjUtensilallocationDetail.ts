/*
 * Registers one detail page whose example query names a company and a department.
 */
import { pagesIn } from '../../entry'

export default pagesIn('pages/into/aqjUtensilallocationDetail', {
  aqjUtensilallocationDetail: {
    title: '配置情况表',
    as: 'province',
    example: 'cityName=云溪供电公司&countyDept=配电运检部',
  },
})
