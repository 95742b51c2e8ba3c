import { emit } from '@/common/events'
import { currentSession, post } from '@/common/httpServiceZQ'
import { formatDate } from '@/common/public/dates'
import { fateOf, makesRecord, type Fate, type Reply, type Sent } from '@/common/operation'
import { done, failed, refusalIn, type Failure, type Result } from '@/common/result'
import { change, read } from '@/common/storage'
import { now, today } from '@/platform/clock'
import { toast } from '@/platform/ui'
import type { Entry, Queued, QueueName } from './entries'
import { kindOf, mayFile, type Request } from './kinds'
import { untilDone } from './road'
import { verdictOn } from './verdict'

const mostHistory = 200
/** After so many records without an answer in a row there is no point in going on. */
const patience = 3

interface Outcome {
  /**
   * taken: the server has it. refused: it waits for its owner. later: the next run sends it again.
   * blocked: an earlier stage of its plan must arrive first. unfit: the check before sending said no.
   * gone: it is no longer in the queue. full: the phone has no room to note what goes out.
   */
  outcome: 'taken' | 'refused' | 'later' | 'blocked' | 'unfit' | 'gone' | 'full'
  message: string
  /** An earlier try has arrived, but not what was changed since. */
  isOutdated?: boolean
}

const lists = {
  read: <N extends QueueName>(name: N) => read(kindOf(name).key) as unknown as Entry<N>[],
  change: <N extends QueueName>(name: N, next: (old: Entry<N>[]) => Entry<N>[]) =>
    change(kindOf(name).key, old => next(old as unknown as Entry<N>[]) as unknown as typeof old),
}

const keep = <N extends QueueName>(name: N, entry: Entry<N>): Promise<void> =>
  lists.change(name, old => old.map(other => (other.queueId === entry.queueId ? entry : other)))

/** Waits for nothing that is on its way. */
export const dropQueued = (name: QueueName, queueId: string): Promise<void> =>
  lists.change(name, old => old.filter(other => other.queueId !== queueId))

/** Settles when the record is safe on the phone. When it can't be kept, nothing of it stays in the queue. */
export async function enqueue<N extends QueueName>(name: N, entry: Queued[N]): Promise<void> {
  const queueId = `${now()}-${Math.random().toString(36).slice(2, 8)}`
  const { submissionControl: _, ...record } = entry as Queued[N] & { submissionControl?: unknown }
  try {
    const savedAt = formatDate(today(), 'yyyy-MM-dd HH:mm:ss')
    const own = { ...record, isOffline: '1', queueId, savedAt } as unknown as Entry<N>
    await lists.change(name, old => {
      // What was given up and is done again goes before what follows from it.
      const next = old.findIndex(other => kindOf(name).precedes?.(own, other))
      return old.toSpliced(next < 0 ? old.length : next, 0, own)
    })
  } catch (error) {
    await dropQueued(name, queueId).catch(() => undefined)
    throw error
  }
}

export const waiting = <N extends QueueName>(name: N): Entry<N>[] => lists.read(name)

/** One line for each record: a later outcome takes the place of an earlier failure. A full phone does without. */
async function addToHistory(name: QueueName, entry: Entry, path: string, problem?: string): Promise<void> {
  await change('lineOff_uploadHistory', old =>
    [
      {
        ...entry.info,
        queueId: entry.queueId,
        dataType: kindOf(name).dataType,
        success: problem === undefined,
        successText: problem === undefined ? '上传成功' : `上传失败：${problem}`,
        operateTime: formatDate(today(), 'yyyy-MM-dd HH:mm:ss'),
        param: { ...entry, sent: undefined, requestURL: path },
      },
      ...old.filter(other => other.queueId !== entry.queueId),
    ].slice(0, mostHistory),
  ).catch(() => undefined)
}

/** So often a server may fail over a record before its owner hears of it. */
const mostFailures = 3
/** What fails again so soon is the same trouble. */
const sameTrouble = 600_000

interface Attempt extends Outcome {
  silent: boolean
  /** The server has failed over it once too often. It is tried on. */
  isStuck?: boolean
}

/** Asked right before a record goes out; a refusal keeps it in the queue. */
type Check<N extends QueueName> = (entry: Entry<N>) => Promise<Result>

async function sendOne<N extends QueueName>(name: N, entry: Entry<N>, check?: Check<N>): Promise<Attempt> {
  const road = await kindOf(name).road()
  const session = currentSession()
  let isStuck = false

  const taken = async (path: string): Promise<Attempt> => {
    await addToHistory(name, entry, path)
    await road.updateKept(entry)
    await dropQueued(name, entry.queueId)
    return { outcome: 'taken', message: '', silent: false }
  }
  const notTaken = async (
    path: string,
    failure: Failure,
    outcome: 'later' | 'refused' = 'later',
  ): Promise<Attempt> => {
    const message = failure.message || '请求失败，请稍后再试'
    // Somebody else is signed in by now, and what is stored from here on is theirs.
    if (failure.why === 'cancelled' || session !== currentSession())
      return { outcome: 'later', message: '', silent: true }
    if (outcome === 'refused') Object.assign(entry, { refused: message, badPhoto: failure.file })
    await keep(name, entry)
    await addToHistory(name, entry, path, message)
    return { outcome, message, silent: verdictOn(failure) === 'open', isStuck }
  }
  /** Nobody gets a right back by waiting. */
  const isForbidden = (failure: Failure) =>
    failure.status === 403 && verdictOn(failure) === 'failing' && !mayFile(name)
  /** The server's last word, or one failure too many for what has a page to go back to. */
  const isFinal = (failure: Failure): boolean => {
    if (isForbidden(failure)) return true
    const verdict = verdictOn(failure)
    if (verdict !== 'failing') return verdict === 'refused'
    const { file } = failure
    // Once to blame, always to blame.
    if (file && entry.badPhoto?.path === file.path) return true
    if (file && entry.troubled?.path !== file.path) entry.troubled = { path: file.path }
    const count = file ? entry.troubled! : entry
    if (Math.abs(now() - (count.failedAt ?? 0)) >= sameTrouble) {
      count.failedAt = now()
      count.failures = (count.failures ?? 0) + 1
      isStuck = count.failures === mostFailures
    }
    // Its owner can replace a photo, or leave it out.
    return (!!file || !!kindOf(name).goesBack) && (count.failures ?? 0) >= mostFailures
  }

  /** What has become of it; in place of "wait" the failure that keeps anybody from telling. */
  const lookUp = async ({ what, before }: Sent<Request>, reply?: Reply): Promise<Fate | Failure> => {
    const found = await road.traces(what)
    if (!found.success && verdictOn(found) !== 'refused') return found
    return fateOf({ before, found, reply })
  }

  const { sent: earlier } = entry
  if (earlier) {
    const isMade = makesRecord(road, earlier.what)
    let fate = await lookUp(earlier)
    if (fate === 'send' && isMade && (await untilDone(earlier.trail))) fate = await lookUp(earlier)
    if (typeof fate === 'object') return notTaken('', fate, isForbidden(fate) ? 'refused' : 'later')
    if (fate === 'ask') {
      delete entry.sent
      return notTaken('', failed('refused', '服务器上有一条相同的记录，请核对是否已提交'), 'refused')
    }
    if (fate === 'done') {
      if (await road.isAsSent(entry, earlier.what)) return taken('')
      if (isMade) {
        const outdated = failed('refused', '此前已提交成功，之后修改的内容没有提交')
        return { ...(await notTaken('', outdated, 'refused')), isOutdated: true }
      }
    }
  }
  const request = await road.prepare(entry, () => keep(name, entry))
  if (!request.success) return notTaken('uploadFile', request, isFinal(request) ? 'refused' : 'later')
  const fit = await check?.(entry)
  if (fit?.success === false) return { outcome: 'unfit', message: fit.message, silent: false }

  const what = request.data
  const isSameTry = async () => !!earlier?.before && road.isAsSent(entry, earlier.what)
  const known = road.before?.(what) ?? ((await isSameTry()) ? earlier?.before : undefined)
  const asked = known ? done(known) : await road.traces(what)
  // Nobody could tell later whether it has arrived.
  if (!asked.success && verdictOn(asked) === 'open') return notTaken('', asked)
  if (session !== currentSession()) return notTaken('', failed('cancelled', ''))
  const before = asked.success ? asked.data : undefined
  const sent: Sent<Request> = { what, before, trail: { at: `${now()}` } }
  entry.sent = sent
  delete entry.refused
  delete entry.badPhoto
  await keep(name, entry)
  const isTaken = async () => {
    const fate = sent.before ? await lookUp(sent) : 'send'
    return typeof fate === 'object' ? fate : done(fate === 'done')
  }
  const reply = refusalIn(await post(what.path, what.body, { quiet: true, isTaken }))
  if (reply.success) return taken(what.path)
  sent.trail = { at: `${now()}` }
  if (!isFinal(reply)) return notTaken(what.path, reply)
  // Networks repeat requests by themselves, and the second copy is refused because the first one has arrived.
  const fate = sent.before ? await lookUp(sent, 'refused') : 'send'
  if (typeof fate === 'object') return notTaken(what.path, fate)
  if (fate === 'done') return taken(what.path)
  delete entry.sent
  return notTaken(what.path, reply, 'refused')
}

const lineOf = <N extends QueueName>(name: N, entry: Entry<N>): string =>
  kindOf(name).line?.(entry) ?? entry.queueId

const locks = new Map<QueueName, Promise<unknown>>()

/** One record of a queue at a time, whoever sends it. */
function alone<T>(name: QueueName, work: () => Promise<T>): Promise<T> {
  const next = (locks.get(name) ?? Promise.resolve()).then(work)
  locks.set(
    name,
    next.catch(() => undefined),
  )
  return next
}

const onItsWay = new Set<string>()

/** Sends a record when it is the first of its line. What the phone can't write down isn't sent. */
const sendNext = <N extends QueueName>(
  name: N,
  queueId: string,
  fits: (entry: Entry<N>) => boolean,
  check?: Check<N>,
): Promise<Attempt> =>
  alone(name, async () => {
    const all = lists.read(name)
    const entry = all.find(each => each.queueId === queueId)
    if (!entry || !fits(entry)) return { outcome: 'gone', message: '', silent: false }
    const line = lineOf(name, entry)
    if (all.find(each => lineOf(name, each) === line) !== entry)
      return { outcome: 'blocked', message: '该作业前面的阶段还未上传成功', silent: false }
    onItsWay.add(queueId)
    return sendOne(name, entry, check)
      .catch((): Attempt => ({ outcome: 'full', message: '手机存储空间不足', silent: false }))
      .finally(() => onItsWay.delete(queueId))
  })

/** The home tab and the to-do list show what has arrived. */
function tellOthers(name: QueueName): void {
  emit(kindOf(name).event)
  emit('inspectUpLoad')
}

/** Lines that got no answer since the app started: they go last, so that they can't hold up all others for ever. */
const unheard = new Map<string, number>()

async function runAll<N extends QueueName>(name: N, session: number): Promise<void> {
  /** What is tried on for ever goes last as well. */
  const tries = (entry: Entry<N>) =>
    (unheard.get(lineOf(name, entry)) ?? 0) + ((!kindOf(name).goesBack && entry.failures) || 0)
  let silence = 0
  let any = false
  let problem = ''
  const tried = new Set<string>()
  /** What was kept since the run began is among them. */
  const next = () =>
    lists
      .read(name)
      .filter(({ queueId }) => !tried.has(queueId))
      .sort((a, b) => tries(a) - tries(b))[0]
  for (let entry = next(); entry; entry = next()) {
    tried.add(entry.queueId)
    const stillMine = () => session === currentSession()
    const { outcome, message, silent, isStuck } = await sendNext(
      name,
      entry.queueId,
      each => stillMine() && !each.refused,
    )
    if (!stillMine()) return
    any ||= outcome === 'taken' || outcome === 'refused'
    if (outcome === 'refused') problem = `离线保存的记录未提交成功：${message}。请到“我的-离线数据查看”中处理`
    if (outcome === 'later' && isStuck)
      problem = `离线保存的记录多次未能上传：${message}。记录仍在手机上，会继续自动上传`
    if (outcome === 'full') problem = `${message}，离线保存的记录未能上传`
    if (silent) unheard.set(lineOf(name, entry), (unheard.get(lineOf(name, entry)) ?? 0) + 1)
    if (outcome !== 'gone' && outcome !== 'blocked') silence = silent ? silence + 1 : 0
    if (silence >= patience) break
  }
  if (problem) toast(problem, { duration: 6000 })
  if (any) tellOthers(name)
}

const runs = new Map<QueueName, { session: number; end: Promise<void> }>()

/** Sends what waits. A start while a run is under way joins that run. */
export function runQueue(name: QueueName): Promise<void> {
  const session = currentSession()
  const running = runs.get(name)
  if (running?.session === session) return running.end
  const run = { session, end: Promise.resolve() }
  runs.set(name, run)
  run.end = runAll(name, session).finally(() => runs.get(name) === run && runs.delete(name))
  return run.end
}

/** Sends one record by hand, a refused one too. */
export async function sendQueued<N extends QueueName>(
  name: N,
  queueId: string,
  check?: Check<N>,
): Promise<Outcome> {
  const { outcome, message, isOutdated } = await sendNext(name, queueId, () => true, check)
  if (outcome === 'taken') tellOthers(name)
  return { outcome, message, isOutdated }
}

/** It will go another way than it was meant to. */
export const amend = <N extends QueueName>(
  name: N,
  queueId: string,
  more: Partial<Entry<N>>,
): Promise<void> =>
  alone(name, () =>
    lists.change(name, old => old.map(entry => (entry.queueId === queueId ? { ...entry, ...more } : entry))),
  )

/** The owner deletes a record, and can do that work again. False when the server gets it, or has it already. */
export async function giveUp(name: QueueName, queueId: string): Promise<boolean> {
  if (onItsWay.has(queueId) || !lists.read(name).some(each => each.queueId === queueId)) return false
  await dropQueued(name, queueId)
  tellOthers(name)
  return true
}
