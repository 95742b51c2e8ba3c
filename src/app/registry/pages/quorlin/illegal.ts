import { pagesIn } from '../../entry'

export default pagesIn('pages/quorlin/illegal', {
  illegalQueryTable: { pullDown: true, buttons: ['help', 'filter'] },
  illegalRegister: { title: '违章登记', buttons: ['保存'], as: 'supervisor' },
  illegalPersonnel: { buttons: ['help'] },
  leaderViolations: { buttons: ['help'] },
  illegalCountry: { buttons: ['help', 'filter'] },
})
