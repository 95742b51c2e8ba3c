import { pagesIn } from '../../entry'

export default pagesIn('pages/into/interimTrial', {
  'interim-trial': { buttons: ['新建'] },
  'trialStore/trial-store': {},
  'trialStore/interim-delivery': {},
  'trialStore/new-interim': {},
})
