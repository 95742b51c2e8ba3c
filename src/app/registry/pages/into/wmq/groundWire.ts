import { pagesIn } from '../../../entry'

export default pagesIn('pages/into/wmq/groundWire', {
  groundWire: {},
  'associate/associate': {},
  'instruments/instruments': {},
  'state/state': {},
})
