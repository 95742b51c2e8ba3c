import { computed } from 'vue'
import { post } from '@/common/httpServiceZQ'
import { enqueue, type Entry, type Queued } from '@/common/locationSaveHelper/queue'
import type { Request, Road } from '@/common/locationSaveHelper/queue/kinds'
import { untilDone } from '@/common/locationSaveHelper/queue/road'
import type { Rest, Trail } from '@/common/operation'
import { done, failed, type Failure, type Result } from '@/common/result'
import { foundProblem, useAction, type Check } from '@/composables/useAction'
import { arrivedSince, lastTry, unsent, useSend } from '@/composables/useSend'
import { now } from '@/platform/clock'
import { onBack, type PageHandle } from '@/platform/pages'
import { ask, busy, toast } from '@/platform/ui'
import { noRoom, type VisitDraft } from './useVisitDraft'
import { writtenIn } from './visitRoad'

/** What differs between the records of inspections and of leaders' visits. */
interface Sending<N extends 'inspection' | 'supervision'> {
  queue: N
  road: Road<N>
  entry: () => Queued[N]
  checks: (later: boolean) => Check[]
  /** Questions before anything is sent; false stays on the page. */
  mayGo?: () => Promise<boolean>
  /** Others may have written on the same record since. */
  bringUp?: () => Promise<Result>
  /** Asked when everything is uploaded. */
  isAllowed?: () => Promise<Result>
  /** Lists that show it have to change. */
  tell: (later: boolean) => unknown
  /** The form goes on with what is left, after this was `sent` or somebody else was first. */
  hold: (left: Partial<Entry<N>>, sent?: Request) => unknown
  /** Parts of it have arrived, and are off the entry. */
  keep?: (entry: Entry<N>) => Promise<void>
  /** True when it has seen to that. */
  refused?: (failure: Failure) => unknown
}

/** Checks the record of a visit, then sends it or keeps it for later. */
export function useVisitSending<N extends 'inspection' | 'supervision'>(
  page: PageHandle,
  visit: VisitDraft,
  offline: { readonly value: boolean },
  { queue, road, entry, checks, mayGo, bringUp, isAllowed, tell, refused, ...form }: Sending<N>,
) {
  const record = () => ({ ...entry(), queueId: '' }) as unknown as Entry<N>

  const finishes = async () =>
    !visit.unfinished.value ||
    ask({ content: '有一条违章未填完，提交后不再保留，是否提交？', confirmText: '提交' })

  const told = (failure: Failure) => {
    toast(failure.message, { icon: 'fail' })
    return failure
  }

  /** The server has it. On a full phone it stays listed for times without a network. */
  async function updateKept() {
    await road.updateKept(record()).catch(() => undefined)
    tell(false)
  }

  /** One try to send it at once. */
  function filing() {
    let left: object = {}
    return {
      makes: road.makes,
      before: road.before,
      async build(): Promise<Result<Request>> {
        const latest = await bringUp?.()
        if (latest?.success === false) return latest
        const request = await road.prepare(record())
        if (!request.success) return told(request)
        const allowed = await isAllowed?.()
        if (allowed?.success === false) return allowed
        const { path, body } = request.data
        const written = writtenIn(body)
        left = Object.fromEntries(Object.entries(body).filter(([name]) => !(name in written)))
        return done({ path, body: written })
      },
      async send({ path, body }: Request, learn: (learned: Trail) => Promise<void>) {
        await learn({ at: `${now()}` })
        const content = { ...body, ...left, submissionControl: true, isOffline: '0' }
        const reply = await post<{ message?: string } | undefined>(path, content)
        if (!reply.success) await learn({ at: `${now()}` })
        return reply
      },
      traces: (sent: Request) => road.traces(sent),
      untilDone,
    }
  }

  /** The server has it by now. What is left goes on here, or on another page. */
  async function restOf(sent?: Request, found: string[] = []): Promise<Rest<() => unknown> | undefined> {
    const given = record()
    const reply = await road.rest(given, sent, found, async () => form.keep?.(given))
    if (!reply.success) return void unsent(reply.message)
    const rest = reply.data
    if (!rest || 'none' in rest) return rest
    if ('here' in rest)
      return {
        async here() {
          await updateKept()
          form.hold(rest.here, sent)
        },
      }
    await visit.forget()
    await updateKept()
    rest.there(page.replace)
    await page.closeAfter(3000)
    return undefined
  }

  let goesOn = false
  const submit = useSend(() => ({
    ...filing(),
    // What went out stays noted until its draft goes: one without the other would be filed again.
    form: { draftName: () => visit.name, merged: async () => done(undefined), saved: visit.forget },
    then: async (reply, { isOutdated }) => {
      if (!isOutdated) toast(reply?.message || '提交成功')
      await updateKept()
      await page.closeAfter(isOutdated ? 0 : 3000)
    },
    rest: ({ what, found }) => restOf(what, found),
    async refused(failure) {
      if ((await refused?.(failure)) || failure.why !== 'refused') return
      const rest = await restOf()
      if (!rest || !('here' in rest)) return
      await rest.here()
      goesOn = true
    },
  }))

  const keep = useAction(() => ({
    async send(): Promise<Result> {
      try {
        await enqueue(queue, { ...entry(), sent: lastTry<Request>(visit.name) })
      } catch {
        return told(failed('unsent', noRoom))
      }
      return done()
    },
    then: async () => {
      await visit.forget()
      toast('离线保存成功')
      tell(true)
      await page.closeAfter(2000)
    },
  }))
  const running = computed(() => submit.running.value || keep.running.value)

  let asking = false
  async function start(later = false): Promise<void> {
    if (asking || running.value) return
    asking = true
    goesOn = false
    try {
      if (foundProblem(checks(later || offline.value))) return
      if ((await finishes()) && ((await mayGo?.()) ?? true))
        await (later || offline.value ? keep() : submit())
    } finally {
      asking = false
    }
    if (goesOn) await start()
  }
  // Who goes back knows that nothing is lost.
  onBack(() => {
    if (visit.isBegun() && !running.value) void visit.keepDraft()
    return true
  })
  /** The app ended, or the page was left, before the answer came, and nothing was written since. */
  async function hasArrived(): Promise<boolean> {
    const sent = lastTry<Request>(visit.name)
    if (!sent || offline.value || !(await road.isAsSent(record(), sent.what))) return false
    const isThere = await busy('加载中', () => arrivedSince(filing(), visit.name))
    if (isThere) await updateKept()
    return isThere
  }
  return { start, hasArrived, running }
}
