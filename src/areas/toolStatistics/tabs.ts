import type { CountTabs } from '@/components/card/CountPage.vue'
import { pairs, type FilterValues } from '@/components/filter/fields'

const owners = pairs('全部=0 主业=1 劳务分包=2')
const specialities = pairs('全部=0 输电=1 变电=2 配电=3 营销=4 供电所=5 其它=6')

/** Tables that are narrowed by whose the tools are, and by speciality. */
export const byOwner = {
  tabs: [
    { key: 'anqijuType', choices: owners },
    { key: 'professional', choices: specialities },
  ] satisfies CountTabs[],
  query: (values: FilterValues) => ({ orgId: '', ...values }),
}
/** The same in a drawer. */
export const ownerConditions = [
  { kind: 'choice', label: '单位性质', key: 'anqijuType', choices: () => owners, always: true },
  { kind: 'choice', label: '专业类型', key: 'professional', choices: () => specialities, always: true },
] as const

/** Tables that ask for nothing but a unit. */
export const plain = { query: () => ({}) }
/** Tables that are told which page of the units below one is meant, and its name. */
export const pagedBelow = (isNamed = true) => ({
  query: (_: FilterValues, above?: { name: string }) =>
    above ? { page: 1, pageSize: 25, ...(isNamed && { cityName: above.name }) } : {},
})
