import { usePage } from '@/platform/pages'

/** What a list of tools is limited to; the words are the tool server's own. */
export interface ToolsAsked {
  path?: string
  /** Empty for every state. */
  status?: string
  bmxz?: string
  objId?: string
  categoryId?: string
  manufacturerId?: string
  /** Why they were scrapped. */
  reson?: string
  type?: number
  searchType?: number
  isPeriod?: number
  nextExpTimeType?: string
  nextExpTimeFormat?: string
}
interface StoresAsked {
  bmxz?: string
  objId?: string
  path?: string
  nextExpTimeType: string
  nextExpTimeFormat?: string
  /** "1" was patrolled, "0" was not, empty for both. */
  status: string
}

/** A row of any table of tools. The server calls the same three things differently. */
export interface ToolRow {
  fcId?: string
  facilityId?: string
  fcType?: string
  fcSpec?: string
  FACILITYID?: string
  FACILITYTYPENAME?: string
  FACILITYSPECNAME?: string
}
interface Allotment {
  groupIn?: string | null
  allocateUser?: string | null
  allocateDate?: string | null
  sureUser?: string | null
  sureDate?: string | null
}

/** Where figures and rows of the pages lead by which a province watches its tools. */
export function useWatchPages() {
  const page = usePage()
  return {
    /** The tools that a figure counts. */
    tools: (asked: ToolsAsked) =>
      page.open('pages/into/applianceStatistics/applianceTotal/applianceInfo', { ...asked }),
    stores: (asked: StoresAsked) =>
      page.open('pages/into/applianceStatistics/applianceTotal/storeInfo', { ...asked }),
    tool: (id: string) =>
      page.open('pages/into/applianceStatistics/applianceTotal/applianceDetail', { id, test: 1 }),
    /** The life of one tool, whose id stands where its list shows it. */
    history: (idKey: 'fcId' | 'facilityId' | 'FACILITYID') => (row: ToolRow) =>
      page.open('pages/into/aqjdetail/aqjdetail', {
        aqjId: row[idKey] || row.fcId,
        fcSpec: row.fcSpec ?? row.FACILITYSPECNAME,
        fcType: row.fcType ?? row.FACILITYTYPENAME,
      }),
    /** What was allotted together with a tool. */
    allotment: (toolId: string, row: Allotment) => {
      const { groupIn, allocateUser, allocateDate, sureUser, sureDate } = row
      return page.open('pages/into/aqjdetail/DistributionRecordView/DistributionRecordView', {
        ...{ cityOrgId: toolId, groupIn, allocateUser, allocateDate, sureUser, sureDate },
      })
    },
    /** The tools that a department plans to test. */
    planned: (row: { countyOrg?: string; countyDep?: string }) =>
      page.open('pages/into/aqjUtensilallocationDetail/aqjUtensilallocationDetail', {
        cityName: row.countyOrg,
        countyDept: row.countyDep,
      }),
    /** The tools that a unit was given, as they were asked for. */
    allotted: (companyName: string, asked: object) =>
      page.open('pages/into/chartsDetail/chartsDetail', { ...asked, companyName }),
  }
}
