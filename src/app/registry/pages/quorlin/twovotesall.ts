import { pagesIn } from '../../entry'

export default pagesIn('pages/quorlin/twovotesall', {
  twovotesall: { buttons: ['help', 'filter'] },
  examine: { buttons: ['help'] },
  userInfo: { buttons: ['help'] },
})
