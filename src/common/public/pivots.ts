import { codeText, type Code } from '@/common/code'
import { groupBy } from './lists'

/** A row of the statistics service: group fields as display texts, measures as numbers or decimal texts. */
export interface StatisticsRow {
  /** The ids or codes behind the group fields. */
  '@keys'?: Record<string, Code | undefined>
  '@hasChildren'?: boolean
  [member: string]: unknown
}

/** A row of one organisation. */
export interface OrganisationRow {
  /** The organisation's id. */
  key: string
  hasChildren: boolean
  COUNT: unknown
  [member: string]: unknown
}

const columns = [1, 2, 3, 4, 5, 6, 7, 8, 9] as const
export type CountColumn = `count_${(typeof columns)[number]}`

export type CountRow = Record<CountColumn, number> & {
  key: string
  hasChildren: boolean
  ROOT_GROUP_ID: string
  SPECIALITY: string
  RISK_LEVEL: string
  STATE: string
}

function organisationRow({
  '@keys': keys,
  '@hasChildren': hasChildren = false,
  ...row
}: StatisticsRow): OrganisationRow {
  return { ...row, key: codeText(keys?.ROOT_GROUP_ID), hasChildren, COUNT: row.COUNT ?? row.WORKER_COUNT }
}

/** The rows of each organisation. Two organisations of the same name stay two. */
export const sortCompanyClass = (rows: readonly StatisticsRow[], field: string): OrganisationRow[][] =>
  groupBy(rows, row => codeText(row['@keys']?.[field]) || row[field]).map(group => group.map(organisationRow))

export const sortNewClass = <T extends object>(rows: readonly T[], field: keyof T): T[][] =>
  groupBy(rows, row => row[field])

interface Kind {
  /** One line for each value of this field. */
  lines: string
  measure: string
  category: string
  /** The categories that count in each column; one can count in several. */
  columns: string[][]
}

const risks = [['一级'], ['二级'], ['三级'], ['四级'], ['五级']]
const sizes = ['10人及以上', '3-9人', '1-2人']
const each = (texts: string[]) => texts.map(text => [text])
const count = (lines: string, category: string, counted: string[][], measure = 'COUNT'): Kind => ({
  lines,
  measure,
  category,
  columns: counted,
})

const kinds: Record<string, Kind> = {
  VOLTAGE: count('SPECIALITY', 'VOLTAGE', [
    ['330kV', '500kV', '750kV', '1000kV'],
    ['220kV'],
    ['110kV'],
    ['35kV'],
    ['10kV'],
    ['380V', '220V', '110V', '其他'],
  ]),
  SPECIALITY: count('SPECIALITY', 'RISK_LEVEL', risks),
  SPECIALITY_HELMET: count('SPECIALITY', 'RISK_LEVEL', risks, 'COUNT_OF_HELMET'),
  ROOT_GROUP_ID: count('key', 'RISK_LEVEL', risks),
  ROOT_GROUP_ID_STATE: count('key', 'STATE', each(['未开工', '已开工', '已作业', '已暂停', '已收工'])),
  SPECIALITY_TOTAL: count('SPECIALITY', 'SPECIALITY', [
    ...each(['输电', '变电', '配电', '营销', '基建', '通信', '信息', '后勤']),
    ['调度', '发电', '制造', '设计', '直流', '试验'],
  ]),
  WORKER_TOTAL: count('SPECIALITY', 'WORKER_COUNT_TYPE', [sizes, ...each(sizes)], 'WORKER_COUNT'),
  SPECIALITY_SITE: count('RISK_LEVEL', 'WORKER_COUNT_TYPE', each(sizes)),
}
const byTeamSize = count('SPECIALITY', 'WORKER_COUNT_TYPE', each(sizes))

const text = (value: unknown) => (value ?? '') as string

/** The rows of one organisation as lines of counts. Any other kind counts by the size of teams. */
export function sortDataClass(rows: readonly OrganisationRow[], kind: string): CountRow[] {
  const { lines, measure, category, columns: counted } = kinds[kind] ?? byTeamSize
  const sumOf = (group: OrganisationRow[], texts: string[] = []) =>
    group
      .filter(row => texts.includes(text(row[category])))
      .reduce((sum, row) => sum + (Math.trunc(Number(row[measure])) || 0), 0)
  return groupBy(rows, row => row[lines] || row.ROOT_GROUP_ID).map(group => {
    const last = group.at(-1)!
    return {
      ...(Object.fromEntries(
        columns.map((column, at) => [`count_${column}`, sumOf(group, counted[at])]),
      ) as Record<CountColumn, number>),
      key: last.key,
      hasChildren: last.hasChildren,
      ROOT_GROUP_ID: text(last.ROOT_GROUP_ID),
      SPECIALITY: text(last.SPECIALITY),
      RISK_LEVEL: text(last.RISK_LEVEL),
      STATE: text(last.STATE),
    }
  })
}
