import { areaList } from '@vant/area-data'

/** A province, a city or a district, with its administrative code. */
export interface Region {
  code: string
  name: string
}

const levels = [areaList.province_list, areaList.city_list, areaList.county_list]

/** The regions of a level that belong to the one above them, in the order of their codes: two digits more at each level. */
export const regionsIn = (above = '', level = 0): Region[] =>
  Object.entries(levels[level] ?? {})
    .filter(([code]) => code.startsWith(above.slice(0, level * 2)))
    .map(([code, name]) => ({ code, name }))
