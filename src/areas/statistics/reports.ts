/*
 * Turns the columns that the service tells for a model into the fields and head of a card, and
 * opens the record behind a row. `reportFields` drops hidden and unwanted columns, shortens labels
 * and puts the paired ones on shared lines; `reportCard` then picks the title from what is left
 * and takes it out of the fields. The model's name decides the order, the columns left out and the
 * page that `openReport` leads to. An inspection needs a request first, since its row doesn't tell
 * the plan.
 */
import { codeText } from '@/common/code'
import { get, withQuery } from '@/common/httpServiceZQ'
import { openInspection as openRecord, openPlan, openViolation } from '@/common/pages'
import type { CardHead, Field } from '@/components/card/fields'
import type { ModelColumn } from '@/composables/getRows'
import type { PageHandle } from '@/platform/pages'

// Records of any model of the statistics service. The service tells their columns; what stands here is how they read.

export type ReportRow = Record<string, string | number | undefined> & { ID: string }

/**
 * Looked up by the whole label; one that isn't listed is shown as the service tells it.
 */
const shorter: Record<string, string> = {
  '作业组织（建管）单位': '建管单位',
  '作业实施（施工）单位': '施工单位',
  是否抢修计划: '是否抢修',
  是否临时计划: '是否临时',
  计划开始时间: '开始时间',
  计划结束时间: '结束时间',
  连带责任人人次: '连带人次',
  开工时间: '实际开工',
  完工时间: '实际完工',
  直接责任人人次: '责任人次',
}
/**
 * Without the trim, a list that begins on a new line would get an empty name at its start.
 */
const names = (text: string) => text.trim().split(/\s+/)
/**
 * Left out of the fields of every model. The head still reads RISK_LEVEL from the row itself.
 */
const never = names('@cells @key @keys RISK_LEVEL $title')
const notOfPlans = names(`
  CAMERA_COUNT DATA_SOURCE DIRECTOR_PHONE ELECTRIC_MODE HAS_BALL HAS_CAMERA HAS_DT HAS_FC HAS_GROUNDWIRE HAS_HELMET
  HAS_PLANNED_INSPECTION HAS_WEEKLY_PLAN HAVE_CAMERA_COUNT ID NEED_CAMERA_COUNT NOT_CAMERA_COUNT PARENT_ID PERIOD
  PLA_ABSTRACT REVOKED_TIME VOLTAGE WORKER_COUNT DEPT_NAME UNIT_NAME SUB_ORGANIZATION_NAME SUPERVISION_UNIT_NAME
  DAILY_RISK_LEVEL EQUIPMENT_OWNER_PATH_NAME PROJECT_NAME REMARK WEB_APP_TIME WEB_TIME APP_TIME AVG_BIND_TIME
  AVG_POWER_TIME CW_TIME HAS_PROBLEM_COUNT STARTING_COORDINATE_X STARTING_COORDINATE_Y IS_TODAY_CREATE`)
const notOfViolators = names(
  'DESCRIPTION RECORD_TIME CONTENT LOCATION INSPECTION_TYPE INSPECTION_METHOD CHARACTER TYPE STATE',
)
/** Two of them share a line: at the start, after three others, and at the end. */
const pairsOfPlans = [
  names('DIRECTOR_NAME SPECIALITY'),
  names('WORK_TYPE STATE'),
  names('IS_RUSH_REPAIR IS_TEMPORARY'),
]
/**
 * Shown at half width after the single fields, in the order of the service and not of this list.
 */
const pairsOfOthers = names(
  'VIOLATION_COUNT VIOLATOR_COUNT ELECTRIC_MODE SPECIALITY VOLTAGE WORKER_COUNT DEDUCTED FINES',
)
/** What an inspection doesn't know before it has begun. */
const later = names('PERSON_GROUP_PATH_NAME COVER_GROUP_NAME VIOLATION_COUNT')

const isOfDays = (model: string) => ['PLA_PLAN', 'VIDEO_CONDITION'].includes(model)
const isWaiting = ({ STATE }: ReportRow) => STATE === '未开始'

function reportFields(model: string, columns: ModelColumn[]): Field<ReportRow>[] {
  const left = [...never, ...(isOfDays(model) ? notOfPlans : model === 'PLA_VIOLATOR' ? notOfViolators : [])]
  const shown = columns.filter(({ name, hidden }) => !Number(hidden) && !left.includes(name))
  // Follows the order of `wanted` and skips a column that the service didn't tell. It uses
  // `fieldOf`, which is defined below, so it can't be called before that line.
  const find = (wanted: string[]) =>
    wanted.flatMap(name => shown.find(each => each.name === name) ?? []).map(each => fieldOf(each, true))
  const fieldOf = ({ name, label }: ModelColumn, half = false): Field<ReportRow> => ({
    label: isOfDays(model) && label === '状态' ? '当日状态' : (shorter[label] ?? label),
    key: name,
    half,
    ...(model === 'PLA_INSPECTION' && later.includes(name) && { when: (row: ReportRow) => !isWaiting(row) }),
    ...(model === 'PLA_VIOLATOR' &&
      name === 'PERSON_NAME' && {
        people: (row: ReportRow) => [{ id: String(row.PERSON_ID), name: String(row[name]) }],
      }),
  })
  const paired = isOfDays(model) ? pairsOfPlans.flat() : pairsOfOthers
  const single = shown.filter(({ name }) => !paired.includes(name)).map(each => fieldOf(each))
  if (!isOfDays(model)) {
    const halves = shown.filter(({ name }) => paired.includes(name)).map(each => fieldOf(each, true))
    return [...single, ...halves]
  }
  const [first, middle, last] = pairsOfPlans.map(find)
  // With five single fields, three stand before the middle pair and two after it; with two, both
  // stand before it.
  return [...first!, ...single.slice(0, 3), ...middle!, ...single.slice(3), ...last!]
}

/** The record's own words stand in its title; the other fields don't say them again. */
export function reportCard(model: string, columns: ModelColumn[]) {
  const fields = reportFields(model, columns)
  // The first of these names that is among the fields wins, so a description goes before a
  // content. Violators have neither left, which makes the person's name their title.
  const known = names('DESCRIPTION CONTENT PERSON_NAME').find(name => fields.some(({ key }) => key === name))
  const title = known ?? fields[0]?.key
  const head: CardHead<ReportRow> = {
    title: row => codeText(title && row[title]),
    where: row => [String(row.LOCATION ?? '')],
    // The place of the first character, counted from 1: "三级" gives 3. A missing or unknown level
    // gives 0, as `indexOf` returns -1.
    risk: ({ RISK_LEVEL }) => ['一', '二', '三', '四', '五'].indexOf(String(RISK_LEVEL).charAt(0)) + 1,
    state: ({ STATE }) => (model === 'PLA_VIOLATOR' ? { text: String(STATE ?? '') } : undefined),
  }
  // A person's name stays among the fields even as the title, because for a violator that field
  // also carries the person's id.
  const told = [title === 'PERSON_NAME' ? '' : title, 'LOCATION']
  return { head, fields: fields.filter(({ key }) => !told.includes(key)) }
}

/** The plan that an inspection looks at, and its record beginning with this one. */
export async function openInspection(page: PageHandle, row: ReportRow, waits = isWaiting(row)) {
  const path = withQuery('/quv-pla/inspections/inspectionId/inspectors', { inspectionId: row.ID })
  const reply = await get<{ planId?: string }[] | null>(path, {}, { loading: true })
  const planId = reply.success && reply.data?.[0]?.planId
  // A failed reply, an empty list or a first entry without a plan all end here, and no page is
  // opened.
  if (!planId) return
  if (waits) await openPlan(page, planId)
  else await openRecord(page, { planId, id: row.ID })
}

export const openReport = (page: PageHandle, model: string, row: ReportRow) => {
  if (model === 'PLA_INSPECTION') return openInspection(page, row)
  if (model === 'PLA_VIOLATION') return openViolation(page, { id: row.ID })
  if (model === 'PLA_VIOLATOR') return openViolation(page, { id: row.VIOLATION_ID, personId: row.PERSON_ID })
  // Every model not named above comes here, and the row's ID is taken as that of a plan.
  return openPlan(page, row.ID)
}
