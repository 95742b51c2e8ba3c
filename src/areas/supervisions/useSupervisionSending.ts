import { useVisitSending } from '@/areas/inspections/useVisitSending'
import { notIn } from '@/areas/inspections/visitRoad'
import { emit } from '@/common/events'
import type { Request } from '@/common/locationSaveHelper/queue/kinds'
import { done, type Failure } from '@/common/result'
import { checkPlan, offerDeletion } from '@/common/supervisionCheck'
import type { PageHandle } from '@/platform/pages'
import { busy, toast } from '@/platform/ui'
import { wantsRest, isNext, wantsRestInOther, moveToFiled, openFiled, tellFailure } from './filedVisit'
import { isToSite } from './plan'
import { entryOf, recordChecks } from './record'
import { supervisionRoad } from './supervisionRoad'
import type { Supervising } from './useSupervision'

function tell() {
  emit('refreshHomeSupervisions')
  emit('inspectUpLoad')
}

/** Checks the record of a leader's visit, then sends it or keeps it for later. */
export function useSupervisionSending(page: PageHandle, supervising: Supervising) {
  const { form, offline, wasFiled, former } = supervising
  const entry = () => {
    const before = former()
    return { ...entryOf(form, wasFiled), ...(before && { former: entryOf(before, wasFiled) }) }
  }
  let barred: Failure | undefined

  /** The server has this visit: what it lacks goes on as a change of the filed record. */
  async function move(id: string, sent?: Request): Promise<void> {
    const moved = await busy('提交中...', () => moveToFiled(id, entry(), sent, supervising.takeOff))
    if (!moved.success) return tellFailure(moved)
    await supervising.forget()
    await sending.updateKept()
    if (moved.data) return openFiled(page.replace, id)
    toast('督导记录已提交')
    await page.closeAfter(3000)
  }

  const sending = useVisitSending(page, supervising, offline, {
    queue: 'supervision',
    road: supervisionRoad,
    entry,
    checks: () => recordChecks(form, wasFiled),
    bringUp: supervising.bringUp,
    /** The work may have been cancelled since the visit was planned. */
    async isAllowed() {
      if (wasFiled || !isToSite(form.record)) return done()
      const { planId, supervisionDate } = entry()
      const reply = await checkPlan(planId, supervisionDate)
      // Of everything else the client has told.
      barred = reply.success || reply.why !== 'refused' || reply.status ? undefined : reply
      return reply
    },
    tell,
    async seeToRest({ what, found: [id] = [] }) {
      if (!id || isNext(entry(), what)) return false
      if (await wantsRest()) await move(id, what)
      return true
    },
    keepRest({ what }) {
      const { photos, findings } = notIn(what)
      form.imageList = photos(form.imageList)
      const others = findings(form.violations)
      form.violations.filter(each => !others.includes(each)).forEach(supervising.removeViolation)
      tell()
    },
    async refused(failure) {
      const { planSupervisionRecordViewId: recordId } = form.record
      if (failure !== barred) {
        if (failure.why !== 'refused') return
        // Somebody else may have filed it, or dropped the plan.
        tell()
        const { id } = entry()
        if (!wasFiled && id && (await wantsRestInOther(id))) await move(id)
        return
      }
      if (!recordId) return toast(failure.message, { duration: 3000 })
      if (!(await offerDeletion(failure.message, recordId))) return
      await supervising.forget()
      tell()
      await page.closeAfter(2000)
    },
  })

  return sending
}
