/*
 * Turns what the server tells of inspections into flat rows of figures, and describes the cards
 * and filters of the lists that show them. A page is fetched by getCheckRecords, which sends each
 * item through checkRecordRow; titles and fields then read the flat row alone. Filter values go
 * the other way: checkRecordQuery makes them into a query of the kind getCheckRecords takes.
 */
import { getZQGloPlaDicTitle } from '@/common/businessServiceZQ/dictionary'
import type { Sharer, Violation, Violator } from '@/common/findings'
import type { DailyPlan } from '@/common/records'
import { done, type Result } from '@/common/result'
import type { CardHead, Field } from '@/components/card/fields'
import {
  codes,
  endOfDay,
  filterFields,
  fixed,
  pairs,
  startOfDay,
  toQuery,
  type FilterField,
  type FilterValues,
} from '@/components/filter/fields'
import { getRows } from '@/composables/getRows'
import { eachRow, type Next, type Rows } from '@/composables/usePagedList'
import type { ServerInspector } from './assignments'

// Inspections that were carried out, as lists find them.

/** What the server tells of one. */
export interface InspectionQueryItem {
  /**
   * The one part that has to be there; checkRecordRow copes without the others.
   */
  inspection: {
    id: string
    planId?: string
    date?: string
    planned?: boolean
    location?: string
    type?: string
    /** Who inspects, and who was inspected. */
    personGroupName?: string
    coverGroupName?: string
  }
  plan?: DailyPlan
  inspectors?: ServerInspector[]
  violations?: Violation[]
  problems?: unknown[]
  violators?: Violator[]
  implicators?: Sharer[]
}

/** The same in figures. */
export interface CheckRecordRow {
  id: string
  planId?: string
  date?: string
  planned?: boolean
  inspectors: { id: string; name: string }[]
  location?: string
  speciality: string
  problems: number
  violations: number
  violators: number
  implicators: number
  /**
   * Adds up the violators' points only; what implicators lose isn't in it. The same goes for the
   * fines.
   */
  deducted: number
  fines: number
}

/**
 * A list left out counts as empty, so an item with nothing but its inspection still gives a full
 * row, with 0 for each figure.
 */
export function checkRecordRow(item: InspectionQueryItem): CheckRecordRow {
  const { inspection, plan, inspectors = [], violators = [] } = item
  const { id, planId, date, planned } = inspection
  // Number accepts figures that arrive as strings, and `|| 0` keeps the NaN of a missing one from
  // spoiling the total: "2" and 4 make 6.
  const sum = (member: 'deducted' | 'fines') =>
    violators.reduce((total, violator) => total + (Number(violator[member]) || 0), 0)
  // For the location the plan goes first; that of the inspection serves where there is no plan or
  // its location is empty.
  return {
    id,
    planId,
    date,
    planned,
    inspectors: inspectors.map(({ personId, personName }) => ({ id: personId, name: personName })),
    location: plan?.location || inspection.location,
    speciality: getZQGloPlaDicTitle('Speciality', plan?.speciality),
    problems: item.problems?.length ?? 0,
    violations: item.violations?.length ?? 0,
    violators: violators.length,
    implicators: item.implicators?.length ?? 0,
    deducted: sum('deducted'),
    fines: sum('fines'),
  }
}

export async function getCheckRecords(
  next: Next,
  query: Record<string, unknown>,
): Promise<Result<Rows<CheckRecordRow>>> {
  const reply = await getRows<InspectionQueryItem>('/quv-pla/extra/inspections/_query', next, query)
  // Only the rows are replaced. Whatever else came with the page, such as its total, is passed on
  // unchanged.
  return reply.success ? done({ ...reply.data, rows: eachRow(reply.data.rows, checkRecordRow) }) : reply
}

export const checkRecordHead: CardHead<CheckRecordRow> = {
  // An empty location gets the placeholder too, not just a missing one.
  title: ({ location }) => location || '未填写地点',
  where: ({ date, speciality }) => [date, speciality],
  // Where the server didn't say whether it was planned, the row counts as unplanned.
  state: ({ planned }) => ({ text: planned ? '计划' : '临时' }),
}
const inspectors: Field<CheckRecordRow> = { label: '检查人员', people: row => row.inspectors }
/**
 * Shown by pickedRecordFields alone, between the inspectors and the consequences.
 */
const findings: Field<CheckRecordRow>[] = [
  { label: '问题条数', key: 'problems' },
  { label: '违章条数', key: 'violations' },
]
/**
 * Both field lists include these, so a change here shows in both.
 */
const consequences: Field<CheckRecordRow>[] = [
  { label: '违章人员数', key: 'violators' },
  { label: '违章记分', key: 'deducted' },
  { label: '共担/连带数', key: 'implicators' },
  { label: '罚款金额', key: 'fines' },
]
export const checkRecordFields = [inspectors, ...consequences]
export const pickedRecordFields = [inspectors, ...findings, ...consequences]

// --- looking for them ----------------------------------------------------------------------------------------------

const day = (label: string, key: string): FilterField => ({ kind: 'date', label, key })
const inspector: FilterField = { kind: 'text', label: '检查人员', key: 'inspectorName' }

/**
 * The keys createDateAfter and createDateBefore must stay the same as those checkRecordQuery
 * converts.
 */
export const checkRecordConditions: FilterField[] = [
  filterFields.organisation,
  filterFields.location,
  inspector,
  codes('专业', 'speciality', 'Speciality'),
  filterFields.riskLevels,
  codes('数据来源', 'dataSource', 'InspectionSource'),
  fixed('计划性', 'planned', pairs('计划=true 临时=false')),
  codes('检查类型', 'inspectionType', 'InspectionType'),
  fixed('违章', 'inspectionViolation', pairs('是=IS_VIOLATION 否=')),
  fixed('建议', 'proposal', pairs('是=true 否=')),
  day('创建开始', 'createDateAfter'),
  day('创建结束', 'createDateBefore'),
  day('检查开始', 'inspectDateAfter'),
  day('检查结束', 'inspectDateBefore'),
]
/**
 * inspectionViolation takes its values from a dictionary here, but from a fixed pair in
 * checkRecordConditions, so a value chosen in one list needn't fit the other.
 */
export const pickedRecordConditions: FilterField[] = [
  filterFields.location,
  inspector,
  codes('专业', 'speciality', 'Speciality', false),
  codes('检查情况', 'inspectionViolation', 'InspectionViolation', false),
  fixed('临时记录', 'planned', pairs('临时记录=false 计划数据=true')),
  codes('检查类型', 'inspectionType', 'InspectionType', false),
  day('开始时间', 'inspectDateAfter'),
  day('结束时间', 'inspectDateBefore'),
]

/**
 * Only the dates of creation are stretched to the bounds of their days here. The dates of
 * inspection have no entry and are left to what toQuery does by itself.
 */
export const checkRecordQuery = (values: FilterValues): Record<string, unknown> =>
  toQuery(values, {
    groupName: false,
    createDateAfter: startOfDay('createDateAfter'),
    createDateBefore: endOfDay('createDateBefore'),
  })
