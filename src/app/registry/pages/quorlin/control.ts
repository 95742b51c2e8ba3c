import { pagesIn } from '../../entry'

export default pagesIn('pages/quorlin/control', {
  inspectionDayControl: { buttons: ['help', 'filter'] },
  inspectionDayControlAdd: { buttons: ['filter'] },
  addPerson: { buttons: ['help'] },
  entrust: { buttons: ['help'] },
  inspection: { pullDown: true, buttons: ['filter'] },
  majorControl: { buttons: ['help', 'filter'] },
})
