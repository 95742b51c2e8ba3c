import { pagesIn } from '../../entry'

export default pagesIn('pages/quorlin/ticket', {
  jobCard: { buttons: ['help'] },
  infrastructure: { buttons: ['help'] },
  roadGate: { buttons: ['help'] },
  distributionQuv: { buttons: ['help'] },
  distribution: { buttons: ['help'] },
  lowPressure: { buttons: ['help'] },
  ticketCardSheet: { buttons: ['help'] },
})
