import type { FilterValues } from '@/components/filter/fields'
import { usePage } from '@/platform/pages'

/** Reasons and who made the tools, by the members of a request; their addresses begin with two letters of their own. */
const ofReason = (letters: string) => ({
  cityOrgId: `${letters}cityId`,
  countyOrgId: `${letters}countOrg`,
  facilityTypeId: `${letters}aqjTypeId`,
  facilitySpecId: `${letters}aqjNormsId`,
  supplierId: `${letters}aqjFactoryId`,
  scrapReason: 'scrapReason',
})

/** What stands behind the figures of quality, by the page that lists it. */
export const qualityLists = {
  qualityDetail: { path: 'quality/listQuality', names: ofReason('lz') },
  handoverDetail: { path: 'quality/listHandover', names: ofReason('xp') },
  detailList: {
    path: 'quality/detailList',
    names: {
      cityOrgId: 'fxcityId',
      countyDeptId: 'fxdepartId',
      facilityTypeId: 'fxaqjTypeId',
      facilitySpecId: 'fxaqjNormsId',
      scrapReason: 'scrapReason',
      // The team's name, though the member asks for an id.
      groupInId: 'groupIn',
    },
  },
}
export type QualityList = keyof typeof qualityLists

export function useQualityLists() {
  const page = usePage()
  return (list: QualityList, asked: FilterValues) => {
    const named = Object.entries(qualityLists[list].names).map(([member, name]) => [name, asked[member]])
    return page.open(`pages/into/productAnalysis/${list}`, Object.fromEntries(named) as FilterValues)
  }
}
