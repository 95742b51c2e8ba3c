/*
 * Registers the planning and control pages for inspections. The four planning and record pages are
 * marked as auditor, entrust and majorControl as supervisor. The entrust example begins outside
 * this folder, at myBusiness_zq_tab, where the item to hand over is chosen.
 */
import { pagesIn } from '../../entry'

export default pagesIn('pages/quorlin/control', {
  inspectionDayControl: { title: '检查计划编制', buttons: ['help', 'filter'], as: 'auditor' },
  inspectionDayControlAdd: { title: '检查计划', buttons: ['filter'], as: 'auditor' },
  addPerson: {
    title: '检查计划编制',
    buttons: ['help'],
    example: 'planId=A2000000000000000000000000000002',
    as: 'auditor',
  },
  entrust: {
    title: '委托',
    buttons: ['help'],
    example: 'pages/quorlin/myBusiness_zq_tab > 委托',
    as: 'supervisor',
  },
  inspection: { title: '检查记录', pullDown: true, buttons: ['filter'], as: 'auditor' },
  majorControl: {
    title: '专业管控',
    buttons: ['help', 'filter'],
    example: 'barTitle=监督管控',
    as: 'supervisor',
  },
})
