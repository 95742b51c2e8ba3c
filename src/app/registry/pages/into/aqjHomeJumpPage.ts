/*
 * Registers the fuller lists behind the tool monitoring rankings, all `as: 'province'`; only
 * `planList` shows a parameter, the city name.
 */
import { pagesIn } from '../../entry'

export default pagesIn('pages/into/aqjHomeJumpPage', {
  planMore: { title: '试验监控更多', as: 'province', example: '' },
  scrapMore: { title: '安器具报废排行更多', as: 'province', example: '' },
  overdueMore: { title: '超期未检安器具更多', as: 'province', example: '' },
  factoryMore: { title: '安器具厂家分布更多', as: 'province', example: '' },
  planList: { title: '试验计划列表', as: 'province', example: 'cityName=云溪供电公司' },
})
