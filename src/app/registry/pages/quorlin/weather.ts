import { pagesIn } from '../../entry'

export default pagesIn('pages/quorlin/weather', {
  forecasts: { buttons: ['help'] },
})
