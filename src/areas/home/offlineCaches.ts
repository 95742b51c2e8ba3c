import { havePower } from '@/common/businessServiceZQ/permissions'
import { getInspections, getPlanInfo, getPlans } from '@/common/businessServiceZQ/queries'
import { withQueue } from '@/common/businessServiceZQ/queuedDay'
import { get, withQuery } from '@/common/httpServiceZQ'
import { getNetStateIsOffline_sync } from '@/common/locationSaveHelper/network'
import { formatDate, getAfterDate, getLeaveTime } from '@/common/public/dates'
import type { DailyPlan } from '@/common/records'
import { personInfo } from '@/common/session'
import { isOver, withoutPhotos } from '@/common/stages'
import { peek, write, type KeyName, type Stored } from '@/common/storage'
import { today } from '@/platform/clock'

// What the next three days bring, for work without a network, as the server tells it. Whoever reads it looks into the
// queue too, so that nobody does twice what still waits to be sent.

type ListName = 'lineOff_Plans' | 'lineOff_Dutys' | 'lineOff_supervision'
const quiet = { quiet: true }

/** Of a former role the server tells what is still this person's, until nothing is left. */
const isWanted = (name: ListName, may: boolean) =>
  !getNetStateIsOffline_sync() && (may || peek(name).length > 0)

let questions = 0
/** The newest answer that was kept under each name. */
const kept: Partial<Record<KeyName, { question: number; value: unknown }>> = {}
/** Asks, and keeps the answer if it still holds: nothing newer has come, and nobody has worked on meanwhile. */
function asking<K extends ListName>(name: K) {
  const known = peek(name)
  const question = ++questions
  return async (rows: Stored<K>): Promise<void> => {
    const newest = kept[name]
    const isUntouched = [known, newest?.value].includes(peek(name))
    if (!isUntouched || question < (newest?.question ?? 0)) return
    const writing = write(name, rows)
    kept[name] = { question, value: peek(name) }
    // A full phone has it until the app ends.
    await writing.catch(() => undefined)
  }
}

/** What was begun yesterday can still be ended: also where its start waits here, or is on its way. */
const goesOn = (day: DailyPlan) => !isOver(day) || !isOver(withQueue(day))
/** Somebody else may have ended it. */
async function asItStands(day: DailyPlan): Promise<DailyPlan> {
  const reply = await getPlanInfo(day.id, quiet)
  return reply.success ? { ...withoutPhotos(day), ...reply.data } : day
}

export async function load3PlanData(): Promise<void> {
  if (!isWanted('lineOff_Plans', havePower('DAILYGROUP:QUERY'))) return
  const keep = asking('lineOff_Plans')
  const now = formatDate(today(), 'yyyyMMdd')
  const begun = peek('lineOff_Plans').filter(day => (day.period ?? now) < now && goesOn(day))
  const [reply, ...before] = await Promise.all([getPlans(3, quiet), ...begun.map(asItStands)])
  if (!reply.success) return
  await keep([...before.filter(goesOn), ...reply.data.filter(plan => plan.dataSource !== 'NEWKRD')])
}

export async function load3DutysData(): Promise<void> {
  const inspects = havePower('DAILYPLA:QUERY') || havePower('DAYINSPECTOR:QUERY')
  if (!isWanted('lineOff_Dutys', inspects)) return
  const keep = asking('lineOff_Dutys')
  const reply = await getInspections(3, quiet)
  if (!reply.success) return
  const copied = [
    'location',
    'content',
    'period',
    'directorName',
    'directorId',
    'riskLevel',
    'beginTime',
    'endTime',
  ]
  const open = reply.data.filter(duty => duty.state !== 'COMPLETED' && duty.planId)
  await keep(
    open.map(duty => {
      const plan = (duty.planView ?? {}) as Record<string, unknown>
      return { ...duty, ...Object.fromEntries(copied.map(name => [name, plan[name]])) }
    }),
  )
}

interface SupervisionRow {
  planSupervisionView?: Record<string, unknown> & { id?: string; leaveTime?: number }
  plaPersonLeaderCadreView?: { id?: string; name?: string }
  planSupervisionRecordView?: { id?: string }
}

export async function storeSupervisionCommand(): Promise<void> {
  const person = personInfo()
  const supervises = !!person?.isMainGroup && havePower('DUTYPLA:QUERY')
  if (!isWanted('lineOff_supervision', supervises)) return
  const keep = asking('lineOff_supervision')
  const reply = await get<{ items?: SupervisionRow[] }>(
    withQuery('/quv-pla/supervision/query/recordPage', {
      page: 1,
      size: 999,
      state: 2,
      organizationId: person?.currentOrgId,
      beginTime: formatDate(today()),
      endTime: getAfterDate(2),
    }),
    {},
    quiet,
  )
  if (!reply.success) return
  const rows = (reply.data?.items ?? []).map(row => {
    const plan = row.planSupervisionView ?? {}
    return {
      planId: plan.planId,
      leaderCardId: row.plaPersonLeaderCadreView?.id,
      personName: row.plaPersonLeaderCadreView?.name,
      planName: plan.planName,
      groupId: plan.groupId,
      supervisionDate: plan.supervisionDate,
      supervisionId: plan.id,
      recordId: row.planSupervisionRecordView?.id,
      supervisionType: plan.supervisionType,
      riskLevel: plan.riskLevel,
      leaveTime: getLeaveTime(plan.leaveTime ?? ''),
      hasOffLineDeal: false,
    }
  })
  await keep(rows)
}
