import { pagesIn } from '../../entry'

export default pagesIn('pages/quorlin/operators', {
  operators: { buttons: ['help', 'filter'] },
})
