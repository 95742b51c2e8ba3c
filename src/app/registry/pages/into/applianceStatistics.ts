import { pagesIn } from '../../entry'

export default pagesIn('pages/into/applianceStatistics', {
  'Scrap/Scrap': {},
  'abnormalInspection/index': {},
  'applianceClassification/index': {},
  'applianceTotal/period': {},
  'applianceTotal/quv': { title: '数据总览', example: '' },
  'applianceTotal/applianceInfo': {},
  'applianceTotal/storeInfo': {},
  'applianceTotal/applianceDetail': {},
  'cycleTrialPage/index': {},
  'dueSoon/index': {},
  'inspectionPage/index': {},
  'libraryPage/index': {},
  'overdueInspectionPage/index': {},
  'supplier/supplier': {},
  'trialPage/index': {},
})
