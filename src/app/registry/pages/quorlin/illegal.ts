import { pagesIn } from '../../entry'

export default pagesIn('pages/quorlin/illegal', {
  illegalQueryTable: { title: '违章人员', as: 'supervisor', pullDown: true, buttons: ['help', 'filter'] },
  illegalRegister: { title: '违章登记', buttons: ['保存'], as: 'supervisor' },
  illegalPersonnel: { title: '人员违章', buttons: ['help'], example: 'id=VA000000000000000000000000000008' },
  leaderViolations: { buttons: ['help'] },
  illegalCountry: { buttons: ['help', 'filter'] },
})
