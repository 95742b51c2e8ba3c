/*
 * Keeps the rules of the form in which a leader records a visit. `newRecord` fills the gaps of
 * what a plan or the server knows, and the fields below edit and show the result. As violations
 * come and go, the list of sharers is kept in step with them, and their number decides the grade
 * that `evaluate` writes into the record. `recordChecks` lists what still stops the form, and
 * `entryOf` turns it into an entry for the queue. Apart from `evaluate`, which changes the record
 * it is given, the functions here return new values.
 */
import type { VisitForm } from '@/areas/inspections/useVisitDraft'
import { dictionary } from '@/common/businessServiceZQ/dictionary'
import type { Implicator, Violation } from '@/common/findings'
import type { Queued } from '@/common/locationSaveHelper/queue'
import { openPlan } from '@/common/pages'
import { compareDates } from '@/common/public/dates'
import type { Field } from '@/components/card/fields'
import type { FormField } from '@/components/form/fields'
import type { Check } from '@/composables/useAction'
import type { PageHandle } from '@/platform/pages'
import { openLeader } from './leaders'
import { atMidnight, dayOf, isToSite, isToTeam, visitKind } from './plan'

/**
 * The keys are names of members of the record, and their order is the order of the choices and
 * facts derived from them. A new line here adds a field, a fact and an evaluated member at once.
 */
const situations = {
  sceneSituation: '现场工作组织情况',
  majorSituation: '多专业多单位协同情况',
  placeSituation: '到岗到位人员履职情况',
  safetySituation: '现场安全措施落实情况',
  warningSituation: '电网运行风险预警管控措施落实情况',
}
type Situation = keyof typeof situations
export const situationNames = Object.keys(situations) as Situation[]

/**
 * `as const` keeps the three names as a type of their own, from which the members of the record
 * and the keys of the form follow.
 */
export const writtenNames = ['leaderRequire', 'discoverProblems', 'other'] as const
type Written = (typeof writtenNames)[number]

/** What a leader records of a visit. Members of the plan that it was made from travel with it. */
export interface SupervisionRecord extends Record<Situation | Written, string> {
  id?: string
  /** Of a loaded record: it stands for the id. */
  planSupervisionRecordViewId?: string
  supervisionId?: string
  /** The leader's id, which is not the person's. */
  leaderCardId?: string
  name: string
  type?: string
  supervisionType: string
  planId?: string
  planName: string
  groupId?: string
  groupName: string
  /** The day for which it was planned, at midnight. */
  supervisionDate?: string
  beginTime: string
  endTime: string
  leadingDeptId?: string
  leadingDeptName?: string
  riskLevel?: unknown
  attachmentIds?: string[]
  /**
   * Lets members of the plan stay in the record without being declared. In return a misspelt name
   * compiles too, and reads as unknown.
   */
  [member: string]: unknown
}

/**
 * The sharers belong to all violations together. What ties one to a violation is his `personId`
 * among the ids in its `share`.
 */
export interface SupervisionForm extends VisitForm {
  record: SupervisionRecord
  violations: Violation[]
  sharers: Implicator[]
}

/**
 * Gives each situation and each written member an empty text, so that code such as
 * `leaderRequire.trim()` can rely on a text being there.
 */
const noTexts = Object.fromEntries([...situationNames, ...writtenNames].map(name => [name, '']))
/**
 * The defaults come first, so what is known wins: a `supervisionType` of '01' replaces the '02'.
 * The record is a new object, but arrays in `known` are shared with it, not copied.
 */
export const newRecord = (known: Partial<SupervisionRecord> = {}): SupervisionRecord => ({
  ...(noTexts as Record<Situation | Written, string>),
  name: '',
  supervisionType: '02',
  planName: '',
  groupName: '',
  beginTime: '',
  endTime: '',
  // What a server leaves out, or sends as null, stays an empty text.
  ...Object.fromEntries(Object.entries(known).filter(([, value]) => value !== undefined && value !== null)),
})

/** What the leader has chosen, written and photographed. */
export const writtenIn = ({ record, imageList, violations, sharers }: SupervisionForm): unknown[] => [
  [
    ...writtenNames,
    ...situationNames,
    'supervisionType',
    'planId',
    'groupId',
    'leaderCardId',
    'beginTime',
    'endTime',
  ].map(name => record[name]),
  imageList,
  violations,
  sharers,
]

// --- the form ------------------------------------------------------------------------------------------------------

export const visitKinds = ['01', '02'].map(value => ({ value, name: visitKind({ supervisionType: value }) }))

/**
 * The placeholder follows from the label unless one is given: '领导要求' makes '请输入领导要求'. `as const`
 * keeps `kind` a literal, which the type of the field needs.
 */
const long = (label: string, key: Written, length: number, placeholder = `请输入${label}`) =>
  ({ kind: 'long', label, key, length, placeholder }) as const
/**
 * `recordChecks` names this field by the same label when the text is blank, so the two must stay
 * alike.
 */
export const requireField: FormField<SupervisionRecord> = {
  ...long('领导要求', 'leaderRequire', 250),
  must: true,
}
export const problemField: FormField<SupervisionRecord> = long('发现问题', 'discoverProblems', 250)
export const otherField: FormField<SupervisionRecord> = long('其他', 'other', 500, '请输入其他描述')
export const situationFields = situationNames.map((key): FormField<SupervisionRecord> => ({
  kind: 'choice',
  label: situations[key],
  key,
  columns: 4,
  always: true,
  // The dictionary is read when the choices are asked for, not when this module loads.
  choices: () => dictionary('SceneEvaluate'),
}))

export const sharerFields: FormField<Implicator>[] = [
  {
    kind: 'person',
    label: '人员名称',
    key: 'personId',
    nameKey: 'personName',
    code: '',
    must: true,
    placeholder: '请选择人员',
  },
  { kind: 'list', label: '角色', key: 'role', options: () => dictionary('ImplicatorRole') },
  { kind: 'list', label: '责任类型', key: 'type', options: () => dictionary('ImplicatorType') },
  { kind: 'decimal', label: '考核金额', key: 'fines' },
]

/**
 * The page is passed in because tapping the site or the leader opens another page from it. Of the
 * rows for team and site, the kind of visit lets one appear.
 */
export const recordFields = (page: PageHandle): Field<SupervisionRecord>[] => [
  { label: '督导类型', value: visitKind },
  { label: '督导班组', key: 'groupName', when: isToTeam },
  {
    label: '督导现场',
    key: 'planName',
    when: isToSite,
    // The row shows the name, but the page is opened by the id.
    tap: ({ planId }) => openPlan(page, planId),
  },
  { label: '督导领导', key: 'name', tap: ({ leaderCardId }) => openLeader(page, leaderCardId) },
  { label: '督导开始时间', key: 'beginTime' },
  { label: '督导结束时间', key: 'endTime' },
]
/**
 * Label and key are taken from the form's fields, so that what is read and what is written can't
 * drift apart. `supervisionRoad` also uses these facts to word a choice between two versions.
 */
export const writtenFacts = [requireField, problemField, otherField].map(
  ({ label, key }): Field<SupervisionRecord> => ({ label, key, none: '无' }),
)
/**
 * The record holds the code of an evaluation, and the dictionary turns it into text for display.
 */
export const situationFacts = situationNames.map((key): Field<SupervisionRecord> => ({
  label: situations[key],
  key,
  dict: 'SceneEvaluate',
}))

// --- findings ------------------------------------------------------------------------------------------------------

/** The more was found, the worse: the place among the evaluations, which begin with the best. */
export const gradeOf = ({ record, violations }: Pick<SupervisionForm, 'record' | 'violations'>): number =>
  Math.min(3, violations.length + (record.discoverProblems.length >= 5 ? 1 : 0))

/**
 * Overwrites all five situations with the same value, also those that the leader has chosen
 * himself, so the caller decides when that may happen.
 */
export function evaluate(record: SupervisionRecord, grade: number): void {
  // `grade` is a place in this list, counted from 0, not a code.
  const choices = dictionary('SceneEvaluate')
  // A grade beyond the end takes the last choice: with three choices, grade 3 gives the third.
  // With an empty dictionary the value is an empty text.
  const { value = '' } = choices[grade] ?? choices.at(-1) ?? {}
  for (const name of situationNames) record[name] = value
}

/** Who answers for a new violation, and is not listed yet. */
export const newSharers = (listed: readonly Implicator[], { share = [] }: Violation): Implicator[] =>
  share
    .filter(({ id }) => id && !listed.some(each => each.personId === id))
    .map(({ id, personName, role, type, fines }) => ({ personId: id, personName, role, type, fines }))

type Findings = Pick<SupervisionForm, 'violations' | 'sharers'>
/** Without a violation nobody answers for it, but who was added by hand stays. */
export function withoutViolation({ violations, sharers }: Findings, gone: Violation): Findings {
  // A violation without a `share` names nobody.
  const named = (violation: Violation, { personId }: Implicator) =>
    violation.share?.some(({ id }) => id === personId)
  // Compared by identity: `gone` must be the very object from the list, since an equal copy would
  // remove nothing.
  const others = violations.filter(violation => violation !== gone)
  // A sharer leaves when `gone` names him and none of the others does. The form itself isn't
  // changed, so the caller has to take over both lists together.
  return {
    violations: others,
    sharers: sharers.filter(
      sharer => !named(gone, sharer) || others.some(violation => named(violation, sharer)),
    ),
  }
}

// --- sending -------------------------------------------------------------------------------------------------------

const timeChecks = ({ beginTime, endTime, supervisionDate }: SupervisionRecord): Check[] => {
  // Positive when the end is later. From 10:00 to 09:59 it is below zero, and '10:00' against
  // '10:00:00' on the same day is zero.
  const length = compareDates(beginTime, endTime)
  // The planned day is stored at midnight, so any begin on that day or later passes. With a plan
  // for '2026-12-24 00:00:00', a begin on the 23rd at 10:00 is stopped. An unplanned visit has no
  // such day and skips that check.
  return [
    { when: length === 0, toast: '开始时间不能等于结束时间', field: '督导结束时间' },
    { when: length < 0, toast: '结束时间不能早于开始时间', field: '督导结束时间' },
    {
      when: supervisionDate && compareDates(supervisionDate, beginTime) < 0,
      toast: '督导开始时间不能早于计划督导日期',
      field: '督导开始时间',
    },
  ]
}

/**
 * A check applies when its `when` is truthy. The order follows what should be reported first, with
 * the times ahead of the rest.
 */
export function recordChecks({ record, ...found }: SupervisionForm, wasFiled: boolean): Check[] {
  const { name, planId, groupId, leaderRequire } = record
  // Without violations a nameless sharer stops nothing, since `entryOf` then sends an empty list
  // for a new record.
  const isUnnamed = found.violations.length && found.sharers.some(sharer => !sharer.personId)
  // For a filed record the times and the site are no longer checked, but the leader, the team, the
  // requirement and the evidence still are. A requirement of mere blanks counts as empty.
  return [
    ...(wasFiled ? [] : timeChecks(record)),
    { when: !name, toast: '请选择人员', field: '督导领导' },
    { when: !wasFiled && isToSite(record) && !planId, toast: '请选择督导现场', field: '督导现场' },
    { when: isToTeam(record) && !groupId, toast: '请选择督导班组', field: '督导班组' },
    { when: !leaderRequire.trim(), toast: '领导要求不能为空', field: '领导要求' },
    // Every violation has its own photos.
    {
      when: !found.imageList.length && !found.violations.length,
      toast: '请上传督导附件',
      field: '督导附件',
    },
    { when: isUnnamed, toast: '请选择共担/连带人员', field: '共担/连带人员' },
  ]
}

/**
 * '2026-12-23 10:00' has 16 characters and gets ':00', while a full time has 19 and stays. The
 * text must already reach to the minutes.
 */
const withSeconds = (time: string) => (time.length < 19 ? `${time}:00` : time)

/** What is sent, but for the photos and violations, which are uploaded first. */
export function entryOf(form: SupervisionForm, wasFiled: boolean): Queued['supervision'] {
  const { record, imageList, violations, sharers } = form
  const { planSupervisionRecordViewId, supervisionId, planName, name, riskLevel } = record
  // Completed once, because the entry and its `info` both carry them.
  const [beginTime, endTime] = [withSeconds(record.beginTime), withSeconds(record.endTime)]
  // The record is spread first, so that the members after it win. The id of a loaded record goes
  // before its plain id. A planned day is kept, and without one the day of the begin is used:
  // '2026-12-22 10:00:00' counts for '2026-12-22 00:00:00'. In `info` a visit to a team carries
  // the team's name as `planName`.
  return {
    ...record,
    id: planSupervisionRecordViewId || record.id,
    supervisionDate: record.supervisionDate || atMidnight(dayOf(beginTime)),
    beginTime,
    endTime,
    // A filed record keeps those that it has.
    ...(!wasFiled && { sharedImplicators: violations.length ? sharers : [] }),
    imageList,
    violationList: violations,
    wasFiled,
    info: {
      supervisionId,
      planName: isToTeam(record) ? record.groupName : planName,
      personName: name,
      riskLevel,
      beginTime,
      endTime,
    },
  }
}
