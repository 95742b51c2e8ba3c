/*
 * Registers the statistics pages for safety tools, from totals and trial rates to scrapping and
 * suppliers. Names with a slash lead into subfolders: 'Scrap/Scrap' becomes
 * 'pages/into/applianceStatistics/Scrap/Scrap'.
 */
import { pagesIn } from '../../entry'

/**
 * `applianceTotal/quv` and `applianceTotal/applianceDetail` are the two entries without `as:
 * 'province'`; of these pages only the detail has a filled example, with an id.
 */
export default pagesIn('pages/into/applianceStatistics', {
  'Scrap/Scrap': { title: '安全工器具报废情况', example: '', as: 'province' },
  'abnormalInspection/index': { title: '安全工器具巡视异常', example: '', as: 'province' },
  'applianceClassification/index': { title: '安全工器具类型', example: '', as: 'province' },
  'applianceTotal/period': { title: '数据总览', example: '', as: 'province' },
  'applianceTotal/quv': { title: '数据总览', example: '' },
  'applianceTotal/applianceInfo': { title: '器具查询', example: '', as: 'province' },
  'applianceTotal/storeInfo': { title: '库房查询', example: '', as: 'province' },
  'applianceTotal/applianceDetail': { title: '器具详情', example: 'id=013000000000003&test=1' },
  'cycleTrialPage/index': { title: '安全工器具周期试验率', example: '', as: 'province' },
  'dueSoon/index': { title: '安全工器具即将到期', example: '', as: 'province' },
  'inspectionPage/index': { title: '安全工器具定期巡视率', example: '', as: 'province' },
  'libraryPage/index': { title: '安全工器具在库', example: '', as: 'province' },
  'overdueInspectionPage/index': { title: '安全工器具超期未检', example: '', as: 'province' },
  'supplier/supplier': { title: '安全工器具供应商', example: '', as: 'province' },
  'trialPage/index': { title: '安全工器具试验', example: '', as: 'province' },
})
