/*
 * Registers the pages for trials of new tools: choosing a storeroom, taking stock in and the
 * concluded detail. Two examples pass a JSON object in the item parameter.
 */
import { pagesIn } from '../../entry'

export default pagesIn('pages/into/newExperiment', {
  'new-experiment': { title: '新品试验', example: '' },
  'storeSelect/store-select': {
    title: '选择库房',
    example: 'item={"groupId":"WD0000000000000000000000000000005"}',
  },
  'storeSelect/experiment-enter': {
    title: '库房入库',
    example: 'pages/into/newExperiment/new-experiment > 配电一班8号库房',
  },
  'storeSelect/new-detail': { title: '办结详情', example: 'item={"expOrder":"SJ"}' },
})
