/*
 * Registers the violation pages: the register, personal records and queries. The two detail
 * examples use different parameters, id for illegalPersonnel and violationfileId for
 * leaderViolations, so their links cannot be swapped.
 */
import { pagesIn } from '../../entry'

export default pagesIn('pages/quorlin/illegal', {
  illegalQueryTable: { title: '违章人员', as: 'supervisor', pullDown: true, buttons: ['help', 'filter'] },
  illegalRegister: { title: '违章登记', buttons: ['保存'], as: 'supervisor' },
  illegalPersonnel: { title: '人员违章', buttons: ['help'], example: 'id=VA000000000000000000000000000008' },
  leaderViolations: {
    title: '违章查询详情',
    buttons: ['help'],
    example: 'violationfileId=H0000000000000000000000000000003',
  },
  illegalCountry: { title: '总部违章查询', buttons: ['help', 'filter'], as: 'supervisor' },
})
