import { pagesIn } from '../../entry'

export default pagesIn('pages/quorlin/outsourcing', {
  personnel: { buttons: ['help'] },
  personnelExamine: { buttons: ['help'] },
})
