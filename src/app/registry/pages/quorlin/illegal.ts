import { pagesIn } from '../../entry'

export default pagesIn('pages/quorlin/illegal', {
  illegalQueryTable: { pullDown: true, buttons: ['help', 'filter'] },
  illegalRegister: { buttons: ['保存'] },
  illegalPersonnel: { buttons: ['help'] },
  leaderViolations: { buttons: ['help'] },
  illegalCountry: { buttons: ['help', 'filter'] },
})
