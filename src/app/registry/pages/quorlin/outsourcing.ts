/*
 * Registers the admission page for outside staff and the examination page reached through its
 * certificates entry, both marked as leader.
 */
import { pagesIn } from '../../entry'

export default pagesIn('pages/quorlin/outsourcing', {
  personnel: { title: '外协人员准入', buttons: ['help'], as: 'leader' },
  personnelExamine: {
    title: '外协人员准入',
    buttons: ['help'],
    example: 'pages/quorlin/outsourcing/personnel > 资质证书',
    as: 'leader',
  },
})
