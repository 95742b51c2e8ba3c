import { pagesIn } from '../../entry'

export default pagesIn('pages/quorlin/vqMap', {
  vqSelLocation: {},
})
