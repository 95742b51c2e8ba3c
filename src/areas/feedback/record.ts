import {
  dictionary,
  getZQGloPlaDicTitle,
  getZQGloPlaParentNameDicTitle,
} from '@/common/businessServiceZQ/dictionary'
import { addFeedback } from '@/common/businessServiceZQ/queries'
import { same, type CodeLike } from '@/common/code'
import { get, post, withQuery } from '@/common/httpServiceZQ'
import { listed, valued, type Operation } from '@/common/operation'
import type { PersonPickItem } from '@/common/records'
import { done, failed, foundOf, together, type Result } from '@/common/result'
import { personInfo } from '@/common/session'
import { read } from '@/common/storage'
import { dial, getCallPhone } from '@/common/util/phone'
import type { Field } from '@/components/card/fields'
import type { Option } from '@/components/pickers/ListPicker.vue'
import { namesakesAmong } from '@/components/pickers/people'
import { getAllRows, getRows } from '@/composables/getRows'
import type { Next } from '@/composables/usePagedList'

/** What somebody reports or proposes, as lists show it. */
export interface FeedbackRow {
  id: string
  serial?: string
  title?: string
  category?: string
  subcategory?: string
  submitPerson?: string
  submitGroupPathName?: string
  disposePerson?: string
  replyGroupPathName?: string
  disposeTime?: string
  /** A position in the table of answers, counted from 1. */
  replyType?: CodeLike
  /** 1 to 5 stars. */
  satisfaction?: CodeLike
  /** Nothing more is to be done. */
  agency?: boolean
}
interface StoredFile {
  id: string
}
export interface Feedback extends FeedbackRow {
  feedbackTime?: string
  submitPersonId?: string
  submitPhone?: string
  describe?: string
  fileIds?: StoredFile[]
  reply?: string
  replyFiles?: StoredFile[]
  replyGroupId?: string
  disposePersonId?: string
  history?: { history?: string; describe?: string; satisfaction?: CodeLike; file?: StoredFile[] }[]
}

export const answerKinds = () => dictionary('OpinionSubReplyType')
export const answerKind = ({ replyType }: FeedbackRow): string =>
  answerKinds()[Number(replyType) - 1]?.name ?? ''
export const kindFields: Field<FeedbackRow>[] = [
  {
    label: '问题类型',
    value: ({ subcategory }) => getZQGloPlaParentNameDicTitle('SubProblemCategory', subcategory),
  },
  { label: '问题子类型', value: ({ subcategory }) => getZQGloPlaDicTitle('SubProblemCategory', subcategory) },
]

export const getFeedback = async (id: string): Promise<Result<Feedback>> =>
  foundOf(
    await get<Feedback | null>(withQuery('/commons-feedback/queryDetails/id', { id }), {}, { loading: true }),
  )

export const getFeedbackRows = (next: Next, query: Record<string, unknown>) =>
  getRows<FeedbackRow>('/commons-feedback/queryFeedback', next, {
    ...query,
    organizationPath: personInfo()?.organizationPath,
  })

interface Report {
  title: string
  describe?: string
  fileId?: string[]
  [member: string]: unknown
}
/** What somebody reports; who he is goes with it. Two of his reports can have the same title. */
export const filing: Operation<Report> = {
  send(report) {
    const person = personInfo()
    return addFeedback({
      submitPerson: person?.name,
      submitPersonId: read('zqUserId'),
      submitGroupId: person?.groupId,
      submitGroupName: person?.groupName,
      submitGroupPath: person?.organizationPath,
      submitGroupPathName: person?.organizationPathName,
      ...report,
    })
  },
  async traces({ title, describe, fileId = [] }) {
    const own = { title, myPerson: read('zqUserId') }
    const reply = await getFeedbackRows({ page: 1, size: 20, offset: 0 }, own)
    if (!reply.success) return reply
    return listed(
      await together(...reply.data.rows.map(({ id }) => getFeedback(id))),
      item => item.id,
      item =>
        linesOf(item.describe) === linesOf(describe) &&
        fileId.every(file => item.fileIds?.some(({ id }) => id === file)),
    )
  },
  makes: true,
}

// --- who may do what -----------------------------------------------------------------------------------------------

type Entry = NonNullable<Feedback['history']>[number]
const isSolution = (entry: Entry) => !!entry.history?.includes('解决，问题已解决。')
const solved = ({ history = [] }: Feedback) => history.filter(isSolution).length

/** Whether the stars are for the answer that stands there now: those of a former one stay in its history. */
export function isRated({ satisfaction, reply, history = [] }: Feedback): boolean {
  const given = history.findLastIndex(entry => entry.satisfaction)
  const since = given < 0 ? [] : history.slice(given + 1)
  return !!satisfaction && !since.some(entry => isSolution(entry) || (!!reply && entry.describe === reply))
}

/** What the signed-in person can do with the item as it stands. Who raised it never answers it. */
export function stepsOf(item: Feedback): { answer: boolean; assign: boolean; rate: boolean } {
  const me = read('zqUserId')
  const raised = same(item.submitPersonId, me)
  const answers = !raised && (same(item.disposePersonId, me) || same(item.replyGroupId, personInfo()?.deptId))
  const again = !!item.satisfaction && solved(item) < 2
  return {
    answer: answers && (!item.reply || again),
    assign: answers && solved(item) < 2 && (!item.reply || again),
    rate: raised && !!item.reply && !item.satisfaction,
  }
}

// --- handling ------------------------------------------------------------------------------------------------------

const operations = { assign: 1, answer: 2, rate: 3 }
const handle = (
  feedbackId: string,
  operation: keyof typeof operations,
  data: Record<string, unknown>,
): Promise<Result<unknown>> =>
  post(
    withQuery('/commons-feedback/assign/feedbackId/operationType', {
      feedbackId,
      operationType: operations[operation],
      _method: 'put',
    }),
    data,
  )

/** What somebody writes about an item that is there already, or who is to answer it. */
export interface Handled {
  reply?: string
  replyFiles?: { fileId: string }[]
  satisfaction?: number
  disposePersonId?: string
  [member: string]: unknown
}
type Step = keyof typeof operations

/** Why a step that was begun on `item` isn't taken on what has become of it. */
function overtaken(item: Feedback, now: Feedback, step: Step): string | undefined {
  const { disposePerson = '', disposePersonId } = now
  const isAnswered = !!now.reply && (now.reply !== item.reply || solved(now) > solved(item))
  const isAssigned = !isAnswered && !!disposePersonId && !same(disposePersonId, item.disposePersonId)
  const isOther = { answer: isAnswered, assign: isAnswered || isAssigned, rate: false }[step]
  if (stepsOf(now)[step] && !isOther) return undefined
  if (isAssigned) return `该反馈已指派给${disposePerson}`
  const isTheirs = step !== 'rate' && !!now.reply && !same(disposePersonId, read('zqUserId'))
  return isTheirs ? `已由他人处理：${disposePerson}` : '该反馈已处理'
}

/**
 * An answer proves itself by what it says, in whose name. Only who raised the item gives stars, and only once. `item` is
 * what the user has read: what was done since is not overruled.
 */
export function handling(item: Feedback, step: Step): Operation<Handled> {
  const isThere = (known: Feedback, { reply, replyFiles = [], satisfaction, disposePersonId }: Handled) => {
    if (step === 'rate') return same(known.satisfaction, satisfaction)
    if (!same(known.disposePersonId, disposePersonId)) return false
    if (step === 'assign') return known.reply === item.reply
    const isFiled = ({ fileId }: { fileId: string }) => known.replyFiles?.some(({ id }) => id === fileId)
    return linesOf(known.reply) === linesOf(reply) && replyFiles.every(isFiled)
  }
  const trace = (known: Feedback, sent: Handled) =>
    isThere(known, sent) ? `${known.history?.length ?? 0}` : undefined
  const reason = async () => {
    const now = await getFeedback(item.id)
    return now.success ? done(overtaken(item, now.data, step)) : now
  }
  return {
    async send(sent) {
      // The server may take it in place of what a colleague has done meanwhile.
      const why = await reason()
      if (!why.success) return why
      return why.data ? failed('refused', why.data) : handle(item.id, step, sent)
    },
    before: sent => [trace(item, sent) ?? []].flat(),
    traces: async sent => valued(await getFeedback(item.id), known => trace(known, sent)),
    async others() {
      const why = await reason()
      return why.success ? why.data : undefined
    },
  }
}

/** People who have an account. */
async function getAccounts(query: Record<string, unknown>, pages = 1): Promise<Result<PersonPickItem[]>> {
  const path = '/quv-otp/extra/full_worker_persons/_query'
  const reply = await getAllRows(next => getRows<PersonPickItem>(path, next, query), { size: 500, pages })
  return reply.success ? done(reply.data.filter(({ person }) => person?.ucUserId)) : reply
}

/** Who can be given an item to answer: the people of its group, or some of the company. */
export async function getAnswerers(groupId?: string): Promise<Result<Option[]>> {
  const reply = await getAccounts({ groupId, pools: 'WORKING' }, groupId ? Infinity : 1)
  if (!reply.success) return reply
  const { noteOf } = namesakesAmong(reply.data)
  return done(
    reply.data.map(item => {
      const { name, ucUserId = '' } = item.person!
      return { name, value: ucUserId, note: noteOf(item) }
    }),
  )
}

/** Calls who reported an item. The number may be hidden in part, and the item knows the account, not the person. */
export const callSubmitter = ({ submitPhone = '', submitPerson, submitPersonId }: Feedback): Promise<void> =>
  dial(async () => {
    if (/^\+?[\d -]{5,}$/.test(submitPhone)) return submitPhone
    const named = await getAccounts({ name: submitPerson })
    const found = named.success && named.data.find(({ person }) => same(person?.ucUserId, submitPersonId))
    return found ? getCallPhone(found.person!.id) : undefined
  })

/** A stored answer as it can be written on: each paragraph is a line. */
export const linesOf = (html = ''): string =>
  html
    .replace(/<\/p>\s*|<br\s*\/?>/gi, '\n')
    .replace(/<p\b[^>]*>/gi, '')
    .trim()
