/*
 * Registers the ground wire pages. In the examples the same ticket number travels as workTicketNo
 * to associate but as id to state.
 */
import { pagesIn } from '../../../entry'

export default pagesIn('pages/into/wmq/groundWire', {
  groundWire: { title: '领用接地线', example: '' },
  'associate/associate': { title: '票关联器具', example: 'workTicketNo=云配一票2026-12-0031' },
  'instruments/instruments': { title: '领用接地线', example: 'type=4' },
  'state/state': { title: '领用接地线', example: 'id=云配一票2026-12-0031' },
})
