/*
 * Registers the periodic trial pages, with backlogList as the start of the click paths to four of
 * the others. The paths of storeList and test-warehouse are the same clicks; what parts them is
 * that test-warehouse is marked as tester.
 */
import { pagesIn } from '../../entry'

export default pagesIn('pages/into/periodicExperiment', {
  backlogList: { title: '周期试验', buttons: ['filter', '新建'], example: '' },
  'equipProcess/storeList': {
    title: '选择库房',
    example: 'pages/into/periodicExperiment/backlogList > 配电一班',
  },
  'equipProcess/store-delivery': {
    title: '出入库办理',
    example: 'pages/into/periodicExperiment/backlogList > 配电一班 > 配电一班4号库房',
  },
  'equipProcess/conclude-detail': {
    title: '办结详情',
    example: 'pages/into/periodicExperiment/backlogList > 进行中 > 配电一班',
  },
  'equipProcess/test-warehouse': {
    title: '试验中心入库',
    as: 'tester',
    example: 'pages/into/periodicExperiment/backlogList > 配电一班',
  },
  'equipProcess/new-store': { title: '新建周期试验', example: '' },
})
