/*
 * Gathers the work that can be done offline and the records that wait to be sent, and sends single
 * ones by hand. cachedWork leaves out inspections and supervisions whose results already stand in
 * a queue; waitingRecords turns the queues into cards. commitRequest sends the record behind a
 * card and, when it is refused, leads on to an offer of deletion, to sending without a photo or to
 * sendRest. The last two may change the queued entry and send it again, so entries are found anew
 * by queueId and not taken from the card.
 */
import { getBtnTitle } from '@/common/businessServiceZQ/plans'
import { formatDate } from '@/common/public/dates'
import type { DailyPlan } from '@/common/records'
import { done, type Result } from '@/common/result'
import { read } from '@/common/storage'
import { checkPlan, offerDeletion } from '@/common/supervisionCheck'
import { today } from '@/platform/clock'
import { ask, busy, toast } from '@/platform/ui'
import type { Entry, QueueName, Summary, UploadHistoryEntry } from '@/common/locationSaveHelper/queue'
import { amend, giveUp, sendQueued, waiting } from '@/common/locationSaveHelper/queue'
import { kindOf } from '@/common/locationSaveHelper/queue/kinds'
import { newAmong } from '@/common/operation'
import { keptDays } from '@/common/businessServiceZQ/queuedDay'

type DataType = UploadHistoryEntry['dataType']

export const typeTexts: Record<DataType, string> = { 0: '日作业', 1: '检查计划', 2: '督导计划' }
/**
 * The place in this list is the dataType: 'stage' is 0, 'inspection' 1, 'supervision' 2.
 * waitingRecords takes it from the index, so the order must match typeTexts.
 */
const queues: QueueName[] = ['stage', 'inspection', 'supervision']

/** Work of the coming days that can be done without a network. */
export type CachedWork = { isToday: boolean } & (
  { dataType: 0; btnTitle: string; record: DailyPlan } | { dataType: 1 | 2; record: Record<string, unknown> }
)

/** Today's first. What was done and waits to be sent isn't offered again, unless it is given up. */
export function cachedWork(): CachedWork[] {
  const inspected = new Set(waiting('inspection').map(entry => entry.inspectionDataId))
  const visited = new Set(waiting('supervision').map(entry => entry.supervisionId))
  const day = formatDate(today(), 'yyyyMMdd')
  const plans = keptDays().map(record => ({
    dataType: 0 as const,
    isToday: record.period === day,
    btnTitle: getBtnTitle(record.state, record.dataSource),
    record,
  }))
  // Plans whose button says '查看' are left out. The order of the three groups here is the order
  // shown within the same rank.
  const all: CachedWork[] = [
    ...plans.filter(({ btnTitle }) => btnTitle !== '查看'),
    ...read('lineOff_Dutys')
      .filter(({ id }) => !inspected.has(id))
      .map(record => ({ dataType: 1 as const, isToday: record.period === day, record })),
    ...read('lineOff_supervision')
      .filter(({ supervisionId }) => !visited.has(supervisionId))
      .map(record => ({ dataType: 2 as const, isToday: false, record })),
  ]
  // The sort is stable and only lifts today's records: a plan of yesterday, a plan of today and an
  // inspection of today become plan of today, inspection, plan of yesterday.
  return all.sort((a, b) => Number(b.isToday) - Number(a.isToday))
}

/** A record that waits to be sent, as its card shows it. */
export interface WaitingRecord extends Summary {
  queue: QueueName
  queueId: string
  dataType: DataType
  /** The day of a stage. */
  planId?: string
  supervisionType?: string
  successText: string
  /** Why the server did not take it. */
  refused?: string
  /** For a photo without which it can't go. */
  lacksPhoto?: boolean
}

export const waitingRecords = (): WaitingRecord[] =>
  queues.flatMap((queue, dataType) =>
    waiting(queue).map(entry => ({
      ...entry.info,
      queue,
      queueId: entry.queueId,
      dataType: dataType as DataType,
      supervisionType: (entry as Partial<Entry<'supervision'>>).supervisionType,
      planId: queue === 'stage' ? (entry as Entry<'stage'>).id : undefined,
      refused: entry.refused,
      lacksPhoto: entry.badPhoto?.isNeeded,
      successText: entry.refused ? `上传失败：${entry.refused}` : '待上传',
    })),
  )

export const uploadHistory = (): UploadHistoryEntry[] => read('lineOff_uploadHistory')

/** Sends one record by hand and tells the user what became of it. */
export async function commitRequest(record: WaitingRecord): Promise<void> {
  const { queue, queueId } = record
  // Set by mayBeSupervised during the send and read after it. When it holds an id, the supervision
  // check has refused the record, and the deletion is offered before any other way out is tried.
  let refusedRecord = ''
  const mayBeSupervised = async (entry: Entry<'supervision'>): Promise<Result> => {
    // Only a supervision of type '02' that was not filed yet has its plan checked with the server.
    if (entry.supervisionType !== '02' || entry.wasFiled) return done()
    const checked = await checkPlan(entry.planId, entry.supervisionDate)
    if (!checked.success && checked.why === 'refused')
      refusedRecord = String(entry.planSupervisionRecordViewId ?? '')
    return checked
  }
  const { outcome, message, isOutdated } = await busy('提交中...', () =>
    queue === 'supervision' ? sendQueued(queue, queueId, mayBeSupervised) : sendQueued(queue, queueId),
  )
  if (outcome === 'taken') toast('操作成功')
  else if (refusedRecord) await offerDeletion(message, refusedRecord)
  else if (outcome === 'refused' && waiting(queue).some(each => each.queueId === queueId && each.badPhoto)) {
    // The start needn't load it.
    const { goesWithout } = await import('./badPhoto')
    // By now the photo is out of the queued entry and its refusal is cleared, so the second call
    // sends the changed entry.
    if (await goesWithout(queue, queueId, message)) await commitRequest(record)
  } else if (!(outcome === 'refused' && (await sendRest(queue, record, isOutdated))) && message)
    toast(message, { duration: 3000 })
}

/** The server has it already, or somebody else was first: what it lacks goes on. False where nobody was told anything. */
async function sendRest<N extends QueueName>(
  queue: N,
  record: WaitingRecord,
  isOutdated?: boolean,
): Promise<boolean> {
  const { queueId } = record
  const entry = waiting(queue).find(each => each.queueId === queueId)
  if (!entry) return false
  const road = await kindOf(queue).road()
  // What an earlier attempt noted counts only when the entry is outdated. Otherwise no traces are
  // asked for, and road.rest starts from an empty list.
  const sent = isOutdated ? entry.sent : undefined
  try {
    const found = sent ? await busy('提交中...', () => road.traces(sent.what)) : done([])
    const keep = () => amend(queue, queueId, entry)
    const reply = found.success
      ? await road.rest(entry, sent?.what, newAmong(found.data, sent?.before), keep)
      : found
    if (!reply.success) {
      toast(reply.message || '请求失败，请稍后再试', { icon: 'fail' })
      // True means that the user has read a message, which keeps commitRequest from showing a
      // second one.
      return true
    }
    const rest = reply.data
    if (!rest) return false
    const content = '此前已提交成功，之后修改的内容没有提交，是否现在提交？'
    const question = 'none' in rest ? rest.none : 'here' in rest && sent && { content, confirmText: '提交' }
    // Declining leaves the queue as it is. After a 'none' question nothing more is said; after the
    // 'here' question false lets commitRequest still show the server's message.
    if (question && !(await ask(question))) return 'none' in rest
    await road.updateKept(entry)
    if ('here' in rest) {
      // The members of rest.here come last and win over the two cleared ones. The amended entry
      // must be stored before commitRequest, which sends what the queue holds.
      await amend(queue, queueId, { sent: undefined, refused: undefined, ...rest.here })
      await commitRequest(record)
    } else await giveUp(queue, queueId)
    if ('there' in rest) rest.there()
  } catch {
    toast('手机存储空间不足，未能保存', { icon: 'fail' })
  }
  return true
}
