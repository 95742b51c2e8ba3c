/*
 * Decides whether a unit's safety department can appeal against or correct a violation found from
 * above, and carries that report to the server. `offerOf` judges a listed row, and `reportFields`
 * gives the form for the chosen report. `reportOf` uploads the files and turns the filled form
 * into an answer. `reporting` sends that answer and can look on the server for signs that it
 * arrived, which matters when the reply to the sending is in doubt. The person of the session is
 * read anew at each of these steps.
 */
import { same, type Code } from '@/common/code'
import { get, post, withQuery } from '@/common/httpServiceZQ'
import type { MediaItem } from '@/common/media'
import { listed, valued, type Operation } from '@/common/operation'
import { done, foundOf, listOf, type Result } from '@/common/result'
import { personInfo } from '@/common/session'
import { uploadNew } from '@/common/util/uploads'
import { getApplications } from '@/common/workflowTasks'
import type { FormField } from '@/components/form/fields'
import type { Person } from '@/components/people/person'
import { holds } from '@/composables/changes'

// Violations that checks of a higher level have found. The unit's safety department answers for them.

/** In a list. */
export interface LeaderViolationRow {
  VIOLATIONFILE_ID: string
  IS_PROVINCE?: Code | string
  VIOLATION_ORG?: string
  VIOLATION_DATE?: string
  VIOLATION_NATURE?: string
  VIOLATION_CONTENT?: string
  VIOLATION_STAFF?: string
  VIOLATION_STAFF_ID?: string
  BUSINESS_STATUS?: string
  VIOLATION_STATUS?: string
  VIOLATION_APPEAL_STATUS?: string
  APPEAL_TIME?: string
  [column: string]: unknown
}

/** Names and ids come in the same order. */
export function peopleIn(names = '', ids = ''): Person[] {
  const [allNames, allIds] = [names, ids].map(text => text.split(';').filter(Boolean)) as [string[], string[]]
  // The longer list sets the count, so "A;B" with the ids "7" gives A with 7 and B without an id.
  return Array.from({ length: Math.max(allNames.length, allIds.length) }, (_, at) => ({
    id: allIds[at],
    name: allNames[at],
  }))
}

export type Report = 'appeal' | 'correct'
/**
 * True can be reported and false can't; undefined means that the question doesn't arise.
 */
type Offer = boolean | undefined

/**
 * Either the violation's own status opens the correction, or the `04` of its appeal does, whatever
 * the first one says.
 */
const isRectifiable = ({ VIOLATION_STATUS, VIOLATION_APPEAL_STATUS }: LeaderViolationRow) =>
  ['06', '09'].includes(VIOLATION_STATUS ?? '') || VIOLATION_APPEAL_STATUS === '04'
const isNew = ({ APPEAL_TIME }: LeaderViolationRow) => !APPEAL_TIME

type Rule = (row: LeaderViolationRow) => Offer
const never: Rule = () => false
const hidden: Rule = () => undefined
/**
 * Keyed by `BUSINESS_STATUS`. `never` answers false and `hidden` undefined, and `offerOf` passes
 * that difference on. A status that isn't listed counts as `never` for both reports.
 */
const reportable: Record<string, Record<Report, Rule>> = {
  '01': { appeal: isNew, correct: never },
  '03': { appeal: hidden, correct: hidden },
  '04': { appeal: hidden, correct: isRectifiable },
  '06': { appeal: isNew, correct: isRectifiable },
  '09': { appeal: never, correct: isRectifiable },
  '10': { appeal: hidden, correct: hidden },
}

/** Whether it can be reported now; nothing when there is no question of it. */
export function offerOf(row: LeaderViolationRow, report: Report): Offer {
  // The flag may be a code or a string, so it is compared as text. A missing one doesn't match
  // either.
  if (String(row.IS_PROVINCE) !== '1') return undefined
  const offer = (reportable[row.BUSINESS_STATUS ?? '']?.[report] ?? never)(row)
  const { unitName, deptCharacter = '' } = personInfo() ?? {}
  const answers =
    unitName === row.VIOLATION_ORG && ['SAFETY_DEPT', 'ENTERPRISE_SAFETY_DEPT'].includes(deptCharacter)
  // The order keeps an undefined offer undefined even for people who can't answer. Only a true
  // offer depends on the person: status `06` without an appeal time gives true in the violation's
  // own unit and false in another.
  return offer && answers
}

// --- reporting -----------------------------------------------------------------------------------------------------

interface ReportForm {
  reason: string
  startsTime: string
  endTime: string
  files: MediaItem[]
}
export const newReport = (): ReportForm => ({ reason: '', startsTime: '', endTime: '', files: [] })

const text = (label: string): FormField<ReportForm> => ({
  kind: 'long',
  label,
  key: 'reason',
  must: true,
  length: 0,
})
const time = (label: string, key: 'startsTime' | 'endTime', lack: string): FormField<ReportForm> => ({
  kind: 'date',
  label,
  key,
  withTime: true,
  must: true,
  lack,
})
/**
 * What differs between the two reports. `content` gets the handler's name as its second argument
 * and sends it as `appealHandler` or `correctHandler`.
 */
export const reports: Record<
  Report,
  {
    name: string
    upload: string
    fields: FormField<ReportForm>[]
    /** What it says besides who reports. */
    content: (form: ReportForm, handler?: string) => object
  }
> = {
  appeal: {
    name: '申诉',
    upload: 'BRR_HEAD_APPEAL',
    fields: [text('申诉说明')],
    content: ({ reason }, appealHandler) => ({ reason, appealHandler }),
  },
  correct: {
    name: '整改',
    upload: 'BRR_HEAD_REPAIR',
    fields: [
      time('整改开始时间', 'startsTime', '请选择整改开始时间'),
      time('整改结束时间', 'endTime', '请选择整改结束'),
      text('整改情况反馈'),
    ],
    // The form's times are completed with seconds so that the last minute counts in full: 08:00 to
    // 09:30 goes out as 08:00:00 to 09:30:59.
    content: ({ reason, startsTime, endTime }, correctHandler) => ({
      content: reason,
      correctHandler,
      rectificationBegin: `${startsTime}:00`,
      rectificationEnd: `${endTime}:59`,
    }),
  },
}

const told = (label: string, value?: string): FormField<ReportForm> => ({
  kind: 'told',
  label,
  key: 'reason',
  // The form is ignored here: the line shows what the session knows, although its key is `reason`.
  value: () => value ?? '',
})
export function reportFields(report: Report): FormField<ReportForm>[] {
  const { name, organizationPathName, phone } = personInfo() ?? {}
  return [
    ...reports[report].fields,
    { kind: 'media', label: '上传附件', key: 'files', count: 9, must: true, lack: '请上传附件' },
    told('处理人', name),
    told('所在单位', organizationPathName),
    told('联系方式', phone),
  ]
}

/** What goes out of it. */
interface Answer {
  content?: string
  [member: string]: unknown
}
export async function reportOf(report: Report, form: ReportForm): Promise<Result<Answer>> {
  const { upload, content } = reports[report]
  // The files go first because the answer carries their ids. If the upload fails, its result is
  // handed back and there is no answer to send.
  const files = await uploadNew(form.files, upload, { plain: true })
  if (!files.success) return files
  const { id, name, phone, groupId, groupName } = personInfo() ?? {}
  return done({
    ...content(form, name),
    attachmentIds: files.data,
    appealHandlerId: id,
    appealHandlerOrg: groupName,
    appealHandlerOrgId: groupId,
    appealHandlerTel: phone,
  })
}

interface Appealed {
  appealHandlerId?: string
  appealHandler?: string
  appealTime?: string
}
interface Correction {
  correctHandlerId?: string
  violationCorrectReason?: string
  correctTime?: string
}
const isMine = (id?: string) => same(id, personInfo()?.id)

/**
 * Marks a trace whose wording could not be compared. `ifApplied` puts it before the time, and
 * `tellsLess` recognises it by this start.
 */
const untold = 'not told '
/**
 * The violation names neither the files nor all words of an answer. The person's applications do, where the server lists
 * them.
 */
async function ifApplied(found: Result<string[]>, report: Report, answer: Answer): Promise<Result<string[]>> {
  // A failed search stays a failure, and without a trace there is nothing to confirm.
  if (!found.success || !found.data.length) return found
  // An appeal gives `VIOLATION_APPEAL_LEADER`, a correction `VIOLATION_CORRECT_LEADER`.
  const kind = `VIOLATION_${report.toUpperCase()}_LEADER`
  const reply = await getApplications(1, 20, { [kind]: kind })
  const own = reply.success ? reply.data.items : []
  // A failed request and an empty list are treated alike: the traces stay but are marked as
  // untold, rather than being dropped.
  if (!own.length) return done(found.data.map(time => untold + time))
  const agrees = (data: Record<string, unknown>) =>
    Object.entries(answer).every(([name, value]) => !(name in data) || holds(data[name], value))
  // Members that an application doesn't have are not held against it. One application that agrees
  // confirms the traces found; if none does, they are all dropped.
  return done(own.some(({ data }) => agrees(data)) ? found.data : [])
}

/** What the unit answers to headquarters. It appeals once; a correction that was sent back may come in the same words. */
export function reporting(report: Report, violationId: string): Operation<Answer> {
  const path = '/quv-pla/leader/violations'
  const common = {
    send: (answer: Answer) =>
      post(withQuery(`${path}/violationId/_${report}`, { violationId, _method: 'put' }), { ...answer }),
    tellsLess: (_: Answer, found: string[]) => found.some(each => each.startsWith(untold)),
    makes: true,
  }
  if (report === 'correct')
    return {
      ...common,
      // Looks for corrections by the same person with the same words, and names each by its time.
      // The files are left to `ifApplied`.
      async traces(answer) {
        const query = { violationfileId: violationId }
        const found = listed(
          listOf(await get<Correction[] | undefined>(withQuery(`${path}/violationfileId/queryList`, query))),
          each => each.correctTime,
          each => isMine(each.correctHandlerId) && each.violationCorrectReason === answer.content,
        )
        return ifApplied(found, report, answer)
      },
    }
  // Asks the server at each call, so that `traces` and `others` see an appeal made in the
  // meantime.
  const getViolation = async () =>
    foundOf(await get<Appealed | undefined>(withQuery(`${path}/violationId`, { violationId })))
  return {
    ...common,
    // A violation is appealed against once, so no earlier appeal has to be told apart. For
    // corrections this member is left out, as older ones can read the same.
    before: () => [],
    traces: async answer =>
      ifApplied(
        valued(await getViolation(), known => isMine(known.appealHandlerId) && known.appealTime),
        report,
        answer,
      ),
    // Names the colleague whose appeal came first. One's own appeal, none at all or a failed
    // request gives undefined.
    async others() {
      const known = await getViolation()
      return known.success && known.data.appealTime && !isMine(known.data.appealHandlerId)
        ? `已由他人处理：${known.data.appealHandler ?? ''} 申诉`
        : undefined
    },
  }
}
