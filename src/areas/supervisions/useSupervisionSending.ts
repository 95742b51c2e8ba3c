import { useVisitSending } from '@/areas/inspections/useVisitSending'
import { emit } from '@/common/events'
import { done, type Failure } from '@/common/result'
import { checkPlan, offerDeletion } from '@/common/supervisionCheck'
import type { PageHandle } from '@/platform/pages'
import { toast } from '@/platform/ui'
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

  return useVisitSending(page, supervising, offline, {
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
    hold: ({ imageList, violationList: violations, sharedImplicators: sharers }) =>
      Object.assign(form, { imageList, violations, sharers }),
    keep: supervising.keepLeft,
    async refused(failure) {
      const { planSupervisionRecordViewId: recordId } = form.record
      if (failure !== barred) {
        // Somebody else may have filed it, or dropped the plan.
        if (failure.why === 'refused') tell()
        return wasFiled
      }
      if (!recordId) toast(failure.message, { duration: 3000 })
      else if (await offerDeletion(failure.message, recordId)) {
        await supervising.forget()
        tell()
        await page.closeAfter(2000)
      }
      return true
    },
  })
}
