/*
 * Describes the list of visit records: how a row is titled, which facts it shows, and how the list
 * is filtered and fetched. A row joins up to three views of one visit, and its plan or leader may
 * be missing. Whether the visit has been made decides between two sets of facts: the time left and
 * the type before, the findings and the times after.
 */
import { getZQGloPlaDicTitle } from '@/common/businessServiceZQ/dictionary'
import { same, type CodeLike } from '@/common/code'
import { getLeaveTime } from '@/common/public/dates'
import type { CardHead, Field } from '@/components/card/fields'
import { codes, filterFields, toQuery, type FilterField, type FilterValues } from '@/components/filter/fields'
import { getRows } from '@/composables/getRows'
import type { Next } from '@/composables/usePagedList'
import type { PageHandle } from '@/platform/pages'
import { ofUnit, openLeader, type Leader } from './leaders'
import { dayOf, isToTeam, type SupervisionPlan } from './plan'
import type { SupervisionRecord } from './record'

/** A visit in the list of records: as it was planned, who makes it, and what became of it. */
export interface RecordRow {
  /** Missing when nobody had planned the visit. */
  planSupervisionView?: SupervisionPlan & { leaveTime?: number }
  plaPersonLeaderCadreView?: Leader
  planSupervisionRecordView: Partial<SupervisionRecord> & { violationNum?: number }
}

/**
 * `state` isn't declared in the record and is therefore unknown to the compiler, hence the cast. A
 * missing state is meant to count as not yet supervised.
 */
export const isSupervised = ({ planSupervisionRecordView: record }: RecordRow): boolean =>
  same(record.state as CodeLike, 1)

export const recordHead: CardHead<RecordRow> = {
  // The plan's name goes first. Only where it is missing does the record's own kind choose between
  // the names of team and site.
  title: ({ planSupervisionView: plan, planSupervisionRecordView: record }) =>
    plan?.planName ?? (isToTeam(record) ? record.groupName : record.planName),
  // The planned day is shown while the visit is still to be made; afterwards the entry is false,
  // and the facts give the real times.
  where: row => [
    getZQGloPlaDicTitle('SupervisionType', row.planSupervisionRecordView.supervisionType),
    !isSupervised(row) && dayOf(row.planSupervisionView?.supervisionDate),
  ],
  risk: ({ planSupervisionView: plan }) => plan?.riskLevel,
}

/**
 * Cuts the seconds off: '2026-12-23 10:00:00' becomes '2026-12-23 10:00'. A record without the
 * time gives undefined.
 */
const time =
  (key: 'beginTime' | 'endTime') =>
  ({ planSupervisionRecordView: record }: RecordRow) =>
    record[key]?.slice(0, 16)
export const recordFacts = (page: PageHandle): Field<RecordRow>[] => [
  {
    label: '督导领导',
    key: 'plaPersonLeaderCadreView.name',
    tap: ({ plaPersonLeaderCadreView: leader }) => openLeader(page, leader?.id),
  },
  {
    label: '记录剩余时间',
    // `leaveTime` comes with the plan, so an unplanned visit has none and an empty text is passed.
    value: ({ planSupervisionView: plan }) => getLeaveTime(plan?.leaveTime ?? ''),
    when: row => !isSupervised(row),
  },
  {
    label: '类型',
    key: 'planSupervisionRecordView.type',
    dict: 'SupervisionRecordType',
    when: row => !isSupervised(row),
  },
  {
    label: '发现违章',
    // A missing number is shown as 0, not as a blank.
    value: ({ planSupervisionRecordView: { violationNum = 0 } }) => violationNum,
    // Neither 0 nor a missing number is coloured.
    color: ({ planSupervisionRecordView: { violationNum } }) => (violationNum ? 'var(--bad)' : undefined),
    when: isSupervised,
  },
  { label: '督导开始时间', value: time('beginTime'), when: isSupervised },
  { label: '督导结束时间', value: time('endTime'), when: isSupervised },
]

export const recordConditions: FilterField[] = [
  filterFields.organisation,
  { kind: 'text', label: '督导现场', key: 'planName' },
  { kind: 'text', label: '督导领导', key: 'name' },
  { kind: 'date', label: '开始时间', key: 'beginTime' },
  { kind: 'date', label: '结束时间', key: 'endTime' },
  codes('督导类型', 'supervisionType', 'SupervisionType', false),
  codes('类型', 'type', 'SupervisionRecordType', false),
]
/**
 * Page and conditions are handed over apart, as `getRows` expects them.
 */
export const getRecords = (next: Next, conditions: FilterValues) =>
  getRows<RecordRow>('/quv-pla/supervision/query/recordPage', next, toQuery(conditions, ofUnit))
