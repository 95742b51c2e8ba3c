import { post } from '@/common/httpServiceZQ'
import { enqueue, isFiled, prepare, settle, verdictOn, type Queued } from '@/common/locationSaveHelper/queue'
import { done, failed, type Failure, type Result } from '@/common/result'
import { foundProblem, useAction, type Check } from '@/composables/useAction'
import { now } from '@/platform/clock'
import { onBack, type PageHandle } from '@/platform/pages'
import { ask, busy, holdToasts, toast } from '@/platform/ui'
import { noRoom, type VisitDraft } from './useVisitDraft'

/** What differs between the records of inspections and of leaders' visits. */
interface Sending<N extends 'inspection' | 'supervision'> {
  queue: N
  /** What the user calls the record. */
  what: string
  entry: () => Omit<Queued[N], 'asked' | 'edited'>
  checks: (later: boolean) => Check[]
  /** Questions before anything is sent; false stays on the page. */
  mayGo?: () => Promise<boolean>
  /** Asked when everything is uploaded. */
  isAllowed?: () => Promise<Result>
  /** Lists that show it have to change. */
  tell: (later: boolean) => unknown
  refused?: (failure: Failure) => unknown
}

/** Checks the record of a visit, then sends it or keeps it for later. */
export function useVisitSending<N extends 'inspection' | 'supervision'>(
  page: PageHandle,
  visit: VisitDraft,
  offline: { readonly value: boolean },
  { queue, what, entry, checks, mayGo, isAllowed, tell, refused }: Sending<N>,
) {
  const { form, writtenText } = visit
  /** Written on since it went out. */
  const isEdited = () => !!form.asked && form.asked.text !== writtenText()
  const record = () => ({ ...entry(), asked: form.asked?.at, edited: isEdited() }) as unknown as Queued[N]

  const finishes = async () =>
    !visit.unfinished.value ||
    ask({ content: '有一条违章未填完，提交后不再保留，是否提交？', confirmText: '提交' })

  const told = (failure: Failure) => {
    toast(failure.message, { icon: 'fail' })
    return failure
  }
  async function send(): Promise<Result<{ message?: string } | undefined>> {
    const sent = record()
    if (form.asked) {
      const filed = await isFiled(queue, sent)
      if (!filed.success) return told(filed)
      if (filed.data) return done(undefined)
    }
    const request = await prepare(queue, sent)
    if (!request.success) return told(request)
    const allowed = await isAllowed?.()
    if (allowed?.success === false) return allowed
    const { path, body } = request.data
    const text = writtenText()
    const noteAsked = (isOpen = true) => {
      form.asked = isOpen ? { text, at: now() } : undefined
      return visit.save().catch(() => undefined)
    }
    await noteAsked()
    const isTaken = () => isFiled(queue, { ...sent, asked: undefined })
    const { result: reply, tell } = await holdToasts(() =>
      post<{ message?: string } | undefined>(
        path,
        { ...body, submissionControl: true, isOffline: '0' },
        { isTaken },
      ),
    )
    if (reply.success) return reply
    // The answer may have got lost, or be that to a second copy, which the network has sent by itself.
    const mayBeThere = reply.why === 'refused' || reply.why === 'unanswered'
    const filed = mayBeThere ? await isTaken() : undefined
    if (filed?.success && filed.data) return done(undefined)
    tell()
    await noteAsked(verdictOn(reply) !== 'refused')
    return reply
  }

  async function keep(): Promise<Result<undefined>> {
    try {
      await enqueue(queue, record())
    } catch {
      return told(failed('unsent', noRoom))
    }
    return done()
  }

  const submit = useAction((later: boolean) => ({
    send: () => (later ? keep() : send()),
    then: async reply => {
      if (!later) await settle(queue, record())
      await visit.forget()
      // An earlier attempt had arrived without an answer.
      if (!later && isEdited())
        await ask({ content: `${what}此前已提交成功，之后修改的内容没有提交`, showCancel: false })
      toast(later ? '离线保存成功' : reply?.message || '提交成功')
      tell(later)
      await page.closeAfter(later ? 2000 : 3000)
    },
    refused,
  }))

  let asking = false
  async function start(later = false) {
    if (asking || submit.running.value) return
    asking = true
    try {
      if (foundProblem(checks(later || offline.value))) return
      if ((await finishes()) && ((await mayGo?.()) ?? true)) await submit(later || offline.value)
    } finally {
      asking = false
    }
  }
  // Who goes back knows that nothing is lost.
  onBack(() => {
    if (visit.isBegun() && !submit.running.value) void visit.keepDraft()
    return true
  })
  /** The app ended, or the page was left, before the answer came. */
  async function hasArrived(): Promise<boolean> {
    if (!visit.isSent || offline.value) return false
    const filed = await busy('加载中', () => isFiled(queue, record()))
    return filed.success && filed.data
  }
  return { start, hasArrived, running: submit.running }
}
