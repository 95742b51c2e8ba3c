/*
 * Joins the page lists of the folders into one registry keyed by full path and marks the pages
 * that are tabs. Each imported list already carries its folder in its keys, so merging is plain
 * spreading. The type of the merged object also feeds the path type of the platform's pages
 * module, which means a page becomes known to the compiler once its list is spread here. Data runs
 * one way: lists into `pages`, `pages` into `registry`, and `tabs` then replaces its five entries
 * there. A new folder needs both an import and a spread.
 */
import comm from './pages/comm'
import quorlin from './pages/quorlin'
import quorlinControl from './pages/quorlin/control'
import quorlinCount from './pages/quorlin/count'
import quorlinDaily from './pages/quorlin/daily'
import quorlinFeedback from './pages/quorlin/feedback'
import quorlinIllegal from './pages/quorlin/illegal'
import quorlinLeaderSupervision from './pages/quorlin/leaderSupervision'
import quorlinMonitor from './pages/quorlin/monitor'
import quorlinNameList from './pages/quorlin/nameList'
import quorlinNotices from './pages/quorlin/notices'
import quorlinOnDuty from './pages/quorlin/onDuty'
import quorlinOperators from './pages/quorlin/operators'
import quorlinOutsourcing from './pages/quorlin/outsourcing'
import quorlinPhoto from './pages/quorlin/photo'
import quorlinSmartDevice from './pages/quorlin/smartDevice'
import quorlinSmartLock from './pages/quorlin/smartLock'
import quorlinTicket from './pages/quorlin/ticket'
import quorlinTwovotesall from './pages/quorlin/twovotesall'
import quorlinVqMap from './pages/quorlin/vqMap'
import quorlinWeather from './pages/quorlin/weather'
import intoWmqApplianceDetail from './pages/into/wmq/applianceDetail'
import intoWmqApplianceManage from './pages/into/wmq/applianceManage'
import intoWmqApplianceStatistics from './pages/into/wmq/applianceStatistics'
import intoWmqClaimForm from './pages/into/wmq/claimForm'
import intoWmqCollectNumber from './pages/into/wmq/collectNumber'
import intoWmqExperimentExpCenter from './pages/into/wmq/experimentExpCenter'
import intoWmqExperimentManage from './pages/into/wmq/experimentManage'
import intoWmqGroundWire from './pages/into/wmq/groundWire'
import intoWmqInspection from './pages/into/wmq/inspection'
import intoWmqLedger from './pages/into/wmq/ledger'
import intoWmqListMan from './pages/into/wmq/listMan'
import intoWmqNavigation from './pages/into/wmq/navigation'
import intoWmqNeed from './pages/into/wmq/need'
import intoWmqOverdueStatistics from './pages/into/wmq/overdueStatistics'
import intoWmqQualityFeedback from './pages/into/wmq/qualityFeedback'
import intoWmqScan from './pages/into/wmq/scan'
import intoWmqSpareRequirements from './pages/into/wmq/spareRequirements'
import intoWmqStationManage from './pages/into/wmq/stationManage'
import intoWmqToDo from './pages/into/wmq/toDo'
import intoWmqWarehouse from './pages/into/wmq/warehouse'
import intoWmqWorkManage from './pages/into/wmq/workManage'
import intoTaskReport from './pages/into/taskReport'
import intoApplianceStatistics from './pages/into/applianceStatistics'
import intoAppliances from './pages/into/appliances'
import intoAqjAllocate from './pages/into/aqjAllocate'
import intoAqjHomeJumpPage from './pages/into/aqjHomeJumpPage'
import intoAqjUtensilallocationDetail from './pages/into/aqjUtensilallocationDetail'
import intoAqjdetail from './pages/into/aqjdetail'
import intoChartsDetail from './pages/into/chartsDetail'
import intoCollectLocation from './pages/into/collectLocation'
import intoInspectionManage from './pages/into/inspectionManage'
import intoInterimTrial from './pages/into/interimTrial'
import intoListMan from './pages/into/listMan'
import intoNewExperiment from './pages/into/newExperiment'
import intoPeriodicExperiment from './pages/into/periodicExperiment'
import intoProductAnalysis from './pages/into/productAnalysis'
import intoQualityManage from './pages/into/qualityManage'
import intoTaskPaln from './pages/into/taskPaln'
import intoWareInfo from './pages/into/wareInfo'
import intoWorkEquipment from './pages/into/workEquipment'
import componentsShowDistance from './pages/components/showDistance'
import otherWarningEducationPagesSafety from './pages/other/warningEducation/pages/safety'
import pelkSafetyHome from './pages/pelk-safety-home'

export { glyphs } from '@/common/glyphs'
export { buttonsOf } from './entry'
import type { PageEntry, PagePath } from '@/platform/pages'

/**
 * Kept without a type annotation on purpose of its keys: annotated as a Record, it would lose the
 * literal paths that `keyof typeof pages` reads below. If two lists held the same full path, the
 * later spread would win without an error, so the folder given to `pagesIn` must be the list's
 * own. For example, a name `home` in folder pages/comm arrives here as 'pages/comm/home'.
 */
const pages = {
  ...comm,
  ...quorlin,
  ...quorlinControl,
  ...quorlinCount,
  ...quorlinDaily,
  ...quorlinFeedback,
  ...quorlinIllegal,
  ...quorlinLeaderSupervision,
  ...quorlinMonitor,
  ...quorlinNameList,
  ...quorlinNotices,
  ...quorlinOnDuty,
  ...quorlinOperators,
  ...quorlinOutsourcing,
  ...quorlinPhoto,
  ...quorlinSmartDevice,
  ...quorlinSmartLock,
  ...quorlinTicket,
  ...quorlinTwovotesall,
  ...quorlinVqMap,
  ...quorlinWeather,
  ...intoWmqApplianceDetail,
  ...intoWmqApplianceManage,
  ...intoWmqApplianceStatistics,
  ...intoWmqClaimForm,
  ...intoWmqCollectNumber,
  ...intoWmqExperimentExpCenter,
  ...intoWmqExperimentManage,
  ...intoWmqGroundWire,
  ...intoWmqInspection,
  ...intoWmqLedger,
  ...intoWmqListMan,
  ...intoWmqNavigation,
  ...intoWmqNeed,
  ...intoWmqOverdueStatistics,
  ...intoWmqQualityFeedback,
  ...intoWmqScan,
  ...intoWmqSpareRequirements,
  ...intoWmqStationManage,
  ...intoWmqToDo,
  ...intoWmqWarehouse,
  ...intoWmqWorkManage,
  ...intoTaskReport,
  ...intoApplianceStatistics,
  ...intoAppliances,
  ...intoAqjAllocate,
  ...intoAqjHomeJumpPage,
  ...intoAqjUtensilallocationDetail,
  ...intoAqjdetail,
  ...intoChartsDetail,
  ...intoCollectLocation,
  ...intoInspectionManage,
  ...intoInterimTrial,
  ...intoListMan,
  ...intoNewExperiment,
  ...intoPeriodicExperiment,
  ...intoProductAnalysis,
  ...intoQualityManage,
  ...intoTaskPaln,
  ...intoWareInfo,
  ...intoWorkEquipment,
  ...componentsShowDistance,
  ...otherWarningEducationPagesSafety,
  ...pelkSafetyHome,
}

/**
 * Adds to an interface the platform module declares, so the platform can check paths without
 * importing the app's pages. It exists for the compiler alone and leaves nothing at run time.
 * Removing a page from `pages` therefore turns leftover uses of its literal path, typed as such,
 * into compile errors.
 */
declare module '@/platform/pages/types' {
  interface AppTypes {
    path: keyof typeof pages
  }
}

/**
 * The order matters: a tab's position here becomes its `tab` number in the registry, from 0 for
 * '首页' to 4 for '我的'. Moving a line renumbers the tabs after it. Each path must also be a page
 * registered above, since the entry is taken from there.
 */
export const tabs: { path: PagePath; text: string; icon: string; selectedIcon: string }[] = [
  { path: 'pages/comm/home', text: '首页', icon: 'tarbar_home', selectedIcon: 'tarbar_home_selected' },
  {
    path: 'pages/quorlin/myBusiness_zq_tab',
    text: '待办',
    icon: 'tarbar_message',
    selectedIcon: 'tarbar_message_selected',
  },
  {
    path: 'pages/quorlin/allMenu_tab_zq',
    text: '工作台',
    icon: 'tarbar_video',
    selectedIcon: 'tarbar_video_selected',
  },
  {
    path: 'pages/quorlin/locationH5',
    text: '全景',
    icon: 'tarbar_location',
    selectedIcon: 'tarbar_location_selected',
  },
  { path: 'pages/comm/me', text: '我的', icon: 'tarbar_my', selectedIcon: 'tarbar_my_selected' },
]

/** Every page of the app, and what stands around it. */
export const registry: Record<PagePath, PageEntry> = { ...pages }
// Builds a new entry instead of changing the old one, because the spread above copies only the
// outer object and the entries are still shared with `pages`. `tab` and `root` come last and so
// override what the entry itself says. '工作台' stands third and gets `tab: 2`; '首页' gets 0, so code
// asking whether a page is a tab must compare with undefined, not test for truth.
tabs.forEach(({ path }, tab) => (registry[path] = { ...pages[path], tab, root: true }))
