/*
 * Registers one weather forecast page that takes a city name.
 */
import { pagesIn } from '../../entry'

export default pagesIn('pages/quorlin/weather', {
  forecasts: { title: '天气预报', buttons: ['help'], example: 'city=云溪市' },
})
