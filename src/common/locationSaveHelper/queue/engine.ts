import { emit } from '@/common/events'
import { post } from '@/common/httpServiceZQ'
import { formatDate } from '@/common/public/dates'
import type { Failure, Result } from '@/common/result'
import { change, peek, read } from '@/common/storage'
import { now, today } from '@/platform/clock'
import type { Entry, Queued, QueueName } from './entries'
import { kinds, type Kind } from './kinds'

const mostHistory = 200
/** After so many requests without an answer in a row there is no point in going on. */
const patience = 3

type Outcome = 'taken' | 'refused' | 'later'

const lists = {
  read: <N extends QueueName>(name: N) => read(kinds[name].key) as unknown as Entry<N>[],
  change: <N extends QueueName>(name: N, next: (old: Entry<N>[]) => Entry<N>[]) =>
    change(kinds[name].key, old => next(old as unknown as Entry<N>[]) as unknown as typeof old),
}

/** Settles when the record is safe on the phone. */
export function enqueue<N extends QueueName>(name: N, entry: Queued[N]): Promise<void> {
  const queueId = `${now()}-${Math.random().toString(36).slice(2, 8)}`
  const { submissionControl: _, ...record } = entry as Queued[N] & { submissionControl?: unknown }
  return lists.change(name, old => [...old, { ...record, isOffline: '1', queueId } as unknown as Entry<N>])
}

export const waiting = <N extends QueueName>(name: N): Entry<N>[] => lists.read(name)

const keep = <N extends QueueName>(name: N, entry: Entry<N>): Promise<void> =>
  lists.change(name, old => old.map(other => (other.queueId === entry.queueId ? entry : other)))

const leave = (name: QueueName, queueId: string): Promise<void> =>
  lists.change(name, old => old.filter(other => other.queueId !== queueId))

/** One line for each record: a later outcome takes the place of an earlier failure. */
async function note(name: QueueName, entry: Entry, path: string, problem?: string): Promise<void> {
  const plan =
    name === 'stage'
      ? peek('lineOff_Plans').find(each => each.id === (entry as Entry<'stage'>).id)
      : undefined
  await change('lineOff_uploadHistory', old =>
    [
      {
        ...entry.info,
        ...(plan && { period: plan.period }),
        queueId: entry.queueId,
        dataType: kinds[name].dataType,
        success: problem === undefined,
        successText: problem === undefined ? '上传成功' : `上传失败：${problem}`,
        operateTime: formatDate(today(), 'yyyy-MM-dd HH:mm:ss'),
        param: { ...entry, requestURL: path },
      },
      ...old.filter(other => other.queueId !== entry.queueId),
    ].slice(0, mostHistory),
  )
}

const settledRefusals = [401, 403, 408, 429]

/** A refusal is the server's last word; anything else may go better the next time. */
function isRefusal({ why, status = 0, body }: Failure): boolean {
  const { code, status_code } = (body ?? {}) as { code?: unknown; status_code?: unknown }
  if (why !== 'refused' || ['2001', '2004'].includes(String(status_code))) return false
  if (String(code ?? '').startsWith('BUS/')) return true
  return status >= 400 && status < 500 && !settledRefusals.includes(status)
}

async function sendOne<N extends QueueName>(
  name: N,
  entry: Entry<N>,
): Promise<{ outcome: Outcome; silent: boolean }> {
  const kind = kinds[name] as unknown as Kind<N>
  const end = async (outcome: Outcome, path: string, reply?: Result<unknown>) => {
    const failure = reply?.success === false ? reply : undefined
    if (outcome === 'taken') {
      await note(name, entry, path)
      await leave(name, entry.queueId)
      return { outcome, silent: false }
    }
    if (failure?.why === 'cancelled') return { outcome, silent: true }
    const problem = failure?.message || '请求失败，请稍后再试'
    if (outcome === 'refused') entry.refused = problem
    await keep(name, entry)
    await note(name, entry, path, problem)
    return { outcome, silent: failure?.why === 'unanswered' }
  }

  if (entry.asked) {
    const there = await kind.taken(entry)
    if (there === undefined) return { outcome: 'later', silent: true }
    if (there) return end('taken', '')
  }
  const request = await kind.prepare(entry, () => keep(name, entry))
  if (!request.success) return end('later', 'uploadFile', request)

  const { path, body } = request.data
  entry.asked = true
  delete entry.refused
  await keep(name, entry)
  const reply = await post(path, { ...body, noErrorMessage: 1 })
  if (reply.success) return end('taken', path)
  if (!isRefusal(reply)) return end('later', path, reply)
  entry.asked = false
  return end('refused', path, reply)
}

async function runAll<N extends QueueName>(name: N): Promise<void> {
  const kind = kinds[name] as unknown as Kind<N>
  const held = new Set<string>()
  let silence = 0
  let any = false
  for (const { queueId } of lists.read(name)) {
    // Read anew: it may have been deleted meanwhile.
    const entry = lists.read(name).find(each => each.queueId === queueId)
    if (!entry || held.has(kind.line(entry))) continue
    const { outcome, silent } = entry.refused
      ? ({ outcome: 'refused', silent: false } as const)
      : await sendOne(name, entry)
    if (outcome !== 'taken') held.add(kind.line(entry))
    any ||= outcome === 'taken'
    silence = silent ? silence + 1 : 0
    if (silence >= patience) break
  }
  if (any) emit(kind.event)
}

const running = new Map<QueueName, Promise<unknown>>()

/** One at a time for each queue, whoever starts it. */
function alone<T>(name: QueueName, work: () => Promise<T>): Promise<T> {
  const next = (running.get(name) ?? Promise.resolve()).catch(() => undefined).then(work)
  running.set(name, next)
  void next
    .catch(() => undefined)
    .finally(() => {
      if (running.get(name) === next) running.delete(name)
    })
  return next
}

/** Sends what waits. A start while a run is under way changes nothing. */
export const runQueue = (name: QueueName): Promise<void> =>
  running.has(name) ? Promise.resolve() : alone(name, () => runAll(name))

/** Sends one record by hand, a refused one too; earlier stages of the same plan must have arrived. */
export const sendQueued = (name: QueueName, queueId: string): Promise<Outcome | 'blocked' | 'gone'> =>
  alone(name, async () => {
    const all = lists.read(name)
    const entry = all.find(each => each.queueId === queueId)
    if (!entry) return 'gone'
    const kind = kinds[name] as unknown as Kind<QueueName>
    const line = kind.line(entry)
    if (all.find(each => kind.line(each) === line) !== entry) return 'blocked'
    const { outcome } = await sendOne(name, entry)
    return outcome
  })

/** The owner gives a record up. */
export const dropQueued = (name: QueueName, queueId: string): Promise<void> =>
  alone(name, () => leave(name, queueId))
