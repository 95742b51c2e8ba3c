/*
 * Registers the pages for ad-hoc trials. The two storeroom pages are shown by click paths from
 * interim-trial, one through a team and one through a storeroom.
 */
import { pagesIn } from '../../entry'

export default pagesIn('pages/into/interimTrial', {
  'interim-trial': { title: '临时试验', buttons: ['filter', '新建'], example: '' },
  'trialStore/trial-store': {
    title: '选择库房',
    example: 'pages/into/interimTrial/interim-trial > 配电一班',
  },
  'trialStore/interim-delivery': {
    title: '库房出入库',
    example: 'pages/into/interimTrial/interim-trial > 配电一班7号库房',
  },
  'trialStore/new-interim': { title: '新建临时试验', example: '' },
})
