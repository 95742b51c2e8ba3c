import { findPlans } from '@/areas/plans/findPlans'
import { dictionary, getZQGloPlaDicTitle } from '@/common/businessServiceZQ/dictionary'
import { getPlanState } from '@/common/businessServiceZQ/queries'
import { haveSame, same } from '@/common/code'
import { valued, type Operation } from '@/common/operation'
import { dealZqTime, formatDate, timeSpan } from '@/common/public/dates'
import type { DailyPlan } from '@/common/records'
import { done, foundOf, together, type Result } from '@/common/result'
import type { CardHead, Field } from '@/components/card/fields'
import { codes, filterFields, toQuery, type FilterField, type FilterValues } from '@/components/filter/fields'
import { idsSince } from '@/composables/changes'
import { today } from '@/platform/clock'
import { assignInspectors, type PlanInspector } from './assignment'

/** A day of work with those who are to inspect it: all of them, and a list for each role. */
export interface PlanningRow {
  plan: DailyPlan
  inspectors?: PlanInspector[]
  [list: `inspectors${string}`]: PlanInspector[] | undefined
}

/** BY_SELF has its list in `inspectorsBySelf`. */
const listName = (type: string): `inspectors${string}` =>
  `inspectors${type
    .toLowerCase()
    .split('_')
    .map(word => word.charAt(0).toUpperCase() + word.slice(1))
    .join('')}`

export const inspectorsIn = (row: PlanningRow, type = ''): PlanInspector[] => row[listName(type)] ?? []

/** A day of work as it is now; nothing where the search doesn't find it again. */
async function getPlanning(planId: string): Promise<Result<PlanningRow | undefined>> {
  const day = await getPlanState(planId)
  if (!day.success) return day
  const { period, groupId, location, content } = day.data
  const query = { periodType: 'DAILY', groupMode: 1, period, groupId, location, content }
  const found = await findPlans<PlanningRow>({ page: 1, size: 20, offset: 0 }, query)
  return found.success ? done(found.data.rows.find(({ plan }) => same(plan.id, planId))) : found
}

/** Who inspects a day, by role. */
export type Inspectors = Record<string, Pick<PlanInspector, 'personId'>[]>
type InspectorLists = Record<string, PlanInspector[]>
export const listsOf = (row: PlanningRow): InspectorLists =>
  Object.fromEntries(dictionary('InspectionType').map(({ value }) => [value, inspectorsIn(row, value)]))
/** `shown` is what stood on the row that was tapped: it counts where the day isn't found again. */
export async function getInspectorLists(
  planId: string,
  shown?: InspectorLists,
): Promise<Result<InspectorLists>> {
  const row = await getPlanning(planId)
  return row.success ? foundOf(done(row.data ? listsOf(row.data) : shown)) : row
}
export const idsOf = (people: Inspectors[string] = []): string[] => people.map(({ personId }) => personId)

/** The list of a role as it is now, but for those who were chosen or left out since it was read. */
export const chosenSince = (
  type: string,
  before: Inspectors[string],
  chosen: Inspectors[string],
  now: Inspectors[string],
): Inspectors => ({
  [type]: idsSince(idsOf(before), idsOf(chosen), idsOf(now)).map(personId => ({ personId })),
})

/** Says who inspects a day, and in which roles: who is not named need not come any more. */
export const assigning = (planId: string, date: string): Operation<Inspectors> => ({
  send: lists =>
    together(...Object.entries(lists).map(([type, people]) => assignInspectors(planId, type, date, people))),
  before: () => [],
  traces: async lists =>
    valued(await getInspectorLists(planId), known =>
      Object.entries(lists).every(([type, people]) => haveSame(idsOf(known[type]), idsOf(people))),
    ),
})

const isPast = (period = '') => !!period && dealZqTime(period) < dealZqTime(formatDate(today()))
/** Whether somebody can still be sent there. */
export const canPlan = ({ plan }: PlanningRow, period = ''): boolean =>
  !isPast(period || plan.period) && ['NOT_STARTED', 'WORKING', 'FINISHED'].includes(plan.state ?? '')

/** What makes a day worth an inspection, and from where on. */
const concerns: Record<string, Record<string, string>> = {
  多人: { manyPeople: '5' },
  高龄: { oldManBoundaries: '50' },
  多辅工: { auxiliaryWorkersBoundaries: '0.3' },
  高违章: { personalScore: '10', teamAverageScore: '4' },
  多班组: { teamsBoundaries: '2' },
}

const inspectedRoles = ['BY_SELF', 'BY_SAFETY', 'BY_PANGTSA']
export const planningConditions: FilterField[] = [
  { kind: 'date', label: '计划时间', key: 'period' },
  filterFields.organisation,
  { ...filterFields.location, label: '作业地点' },
  { kind: 'text', label: '负责人', key: 'directorName' },
  { kind: 'text', label: '检查人员', key: 'inspectorPersonName' },
  { ...filterFields.content, label: '作业内容' },
  codes('专业', 'specialities', 'Speciality', false),
  filterFields.riskLevels,
  codes('停电类型', 'electricMode', 'WorkElectricMode', false),
  codes('状态', 'states', 'DailyAllPlanState'),
  {
    kind: 'choice',
    label: '检查类型',
    key: 'inspectionType',
    choices: () => dictionary('InspectionType').filter(({ value }) => inspectedRoles.includes(value)),
  },
  {
    kind: 'choice',
    label: '自定义',
    key: 'concerns',
    several: true,
    choices: () => Object.keys(concerns).map(name => ({ name, value: name })),
  },
]

export const planningQuery = (values: FilterValues): Record<string, unknown> => ({
  periodType: 'DAILY',
  ...toQuery(values, {
    period: day => ({ period: dealZqTime(day) }),
    groupName: false,
    concerns: names => Object.assign({}, ...names.split(',').map(name => concerns[name])) as object,
  }),
})

export const planningHead: CardHead<PlanningRow> = {
  title: ({ plan }) => plan.content,
  where: ({ plan }) => [plan.location, timeSpan(plan)],
  risk: ({ plan }) => plan.riskLevel,
  state: ({ plan }) => ({ text: getZQGloPlaDicTitle('DailyAllPlanState', plan.state) }),
}
export const teamField: Field<PlanningRow> = {
  label: '工作班组',
  value: ({ plan }) => (plan.teamName as string | undefined) || plan.groupName,
}
export const specialityField: Field<PlanningRow> = {
  label: '专业',
  key: 'plan.speciality',
  dict: 'Speciality',
}
export const peopleOf = (inspectors: PlanInspector[]) =>
  inspectors.map(({ personId: id, personName: name }) => ({ id, name }))
