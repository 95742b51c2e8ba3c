/*
 * Brings together the record of a visit, either a new one to be filled in or one that was already
 * written. `beginRecord` chooses by the page's type where the first facts come from, then adds the
 * leader, the times, the department and the evaluation. What the phone has kept stands in where
 * there is no network or no answer. `getRecord` loads a written record with its violations and
 * photos. Failures come back as a `Result`, so callers have to look at `success` before they use
 * the data.
 */
import { getFound } from '@/areas/violations/record'
import { getPlanState } from '@/common/businessServiceZQ/queries'
import { same } from '@/common/code'
import type { Violation } from '@/common/findings'
import { get, withQuery } from '@/common/httpServiceZQ'
import { formatDate, getBehindTime } from '@/common/public/dates'
import { done, foundOf, type Result } from '@/common/result'
import { personInfo } from '@/common/session'
import { read, take, write } from '@/common/storage'
import { storedItem } from '@/common/util/storedMedia'
import { getRows } from '@/composables/getRows'
import { today } from '@/platform/clock'
import { toast } from '@/platform/ui'
import type { Leader } from './leaders'
import { atMidnight, dayOf, getSupervisionPlan, isToTeam, siteName } from './plan'
import { evaluate, newRecord, type SupervisionForm, type SupervisionRecord } from './record'

/** What the page is told of the visit: where to find it, or all that the phone keeps of it. */
export interface Given {
  recordId?: string
  supervisionId?: string
  planId?: string
  leaderCardId?: string
  /**
   * Taken for a visit that nobody planned; a kept visit is named by `personName` instead.
   */
  name?: string
  personName?: string
}
type Known = Result<Partial<SupervisionRecord>>

/** The coming visits are kept for times without a network. */
const asKept = (given: Given): Known => done({ ...given, name: given.personName, id: given.recordId })

/**
 * Offline, the kept visit is taken at once. Otherwise the server is asked, and the kept one helps
 * out if that fails, so a failure is returned just where nothing was kept.
 */
async function planned({ supervisionId, recordId }: Given, offline: boolean): Promise<Known> {
  const kept = read('lineOff_supervision').find(each => each.supervisionId === supervisionId)
  if (offline && kept) return asKept(kept)
  const reply = await getSupervisionPlan(supervisionId)
  if (!reply.success) return kept ? asKept(kept) : reply
  // The plan calls the leader's name and id otherwise than the record does. They are taken out
  // here and put back below under the record's names.
  const { supervisionDate, leaderName, leaderCadreId, ...plan } = reply.data
  return done({
    ...plan,
    id: recordId,
    supervisionId,
    supervisionDate: supervisionDate && atMidnight(dayOf(supervisionDate)),
    name: leaderName,
    leaderCardId: leaderCadreId,
  })
}

/** A visit that nobody planned: to a day's work, or to what the leader chooses. The type tells how it came about. */
async function unplanned({ planId, leaderCardId, name }: Given, type?: string): Promise<Known> {
  const known = { leaderCardId, name, type, planId }
  // Without a plan there is nothing to look up; the leader chooses the place later.
  if (!planId) return done(known)
  // A kept plan is used even with a network, which spares the request.
  const kept = read('lineOff_Plans').find(each => each.id === planId)
  const reply = kept ? done(kept) : await getPlanState(planId)
  return reply.success ? done({ ...known, planName: siteName(reply.data) }) : reply
}

/** Who the person is among the leaders; without an answer, who it was the last time. */
async function ownLeader(offline: boolean): Promise<Partial<SupervisionRecord>> {
  const { id: personId, organizationId, name } = personInfo() ?? {}
  const path = '/quv-otp/personLeader/query/page'
  const asked = { organizationId, isPerfect: 1, personId }
  const reply = offline ? undefined : await getRows<Leader>(path, { page: 0, size: 10, offset: 0 }, asked)
  // An empty list is an answer too: the person is told, and undefined is written in place of the
  // leader. A failed request skips this and leaves the stored one as it was.
  if (reply?.success) {
    const [own] = reply.data.rows
    if (!own) toast(`请查看${name}是否有领导督查权限`)
    // Storing may fail without stopping the page; the lines below then go on with whatever can be
    // read.
    await write('ownLeader', own && { id: own.id, name: own.name }).catch(() => undefined)
  }
  const leader = read('ownLeader')
  return { leaderCardId: leader?.id, name: leader?.name ?? '' }
}

type Loaded = Pick<SupervisionForm, 'record' | 'imageList' | 'violations'>

/** A record to begin with, by the way in which the page was opened. */
export async function beginRecord(type: string, given: Given, offline: boolean): Promise<Result<Loaded>> {
  // The ways are functions, so that just the chosen one sends its requests.
  const ways: Record<string, () => Known | Promise<Known>> = {
    1: () => planned(given, offline),
    // A page opened with nothing at all gets no type.
    3: () => unplanned(given, Object.keys(given).length ? '1' : undefined),
    4: () => unplanned(given, '02'),
    // Offline, what the page was given is itself the kept visit, so it isn't searched for in the
    // storage as it is for 1.
    6: () => (offline ? asKept(given) : planned(given, offline)),
  }
  // A type that isn't listed is treated as 3.
  const known = await (ways[type] ?? ways[3]!)()
  if (!known.success) return known
  const record = newRecord(known.data)
  if (isToTeam(record)) record.groupName ||= record.planName
  // Asked just where no leader is known yet, since the answer replaces the name along with the id.
  if (!record.leaderCardId) Object.assign(record, await ownLeader(offline))
  // Both ends are reckoned from this one reading of the clock, so they can't drift apart. A time
  // that is already in the record is kept, and the cut at 16 characters leaves "yyyy-MM-dd HH:mm".
  const time = formatDate(today(), 'yyyy-MM-dd HH:mm')
  record.beginTime ||= getBehindTime(-120, time).slice(0, 16)
  record.endTime ||= getBehindTime(120, time).slice(0, 16)
  // The department is that of the person who is logged in, and replaces one that came with the
  // plan.
  const { deptId: leadingDeptId, deptName: leadingDeptName } = personInfo() ?? {}
  Object.assign(record, { leadingDeptId, leadingDeptName })
  // An inspection that turned into this visit had something to propose.
  const inspection = take('inspectionData') as { planId?: string; proposalDescribe?: string } | undefined
  // The proposal may belong to another plan's inspection, so it is taken over just where the plans
  // agree.
  if (inspection?.proposalDescribe && same(inspection.planId, record.planId))
    record.leaderRequire = inspection.proposalDescribe
  evaluate(record, 0)
  return done({ record, imageList: [], violations: [] })
}

/**
 * The list of images starts empty for each violation, and missing violators become an empty list,
 * so that callers can go through both without a check.
 */
export async function getViolations(id = ''): Promise<Result<Violation[]>> {
  const reply = await getFound<Violation>(id)
  return reply.success
    ? done(reply.data.map(each => ({ ...each, imageList: [], violators: each.violators ?? [] })))
    : reply
}

/**
 * A visit to a plan shows the plan's name where a team's would stand; `groupName` keeps its own
 * value if there is no plan name.
 */
export async function getWritten(id = ''): Promise<Result<SupervisionRecord>> {
  const path = withQuery('/quv-pla/supervision/detail/supervisionRecord/id', { id })
  const reply = foundOf(await get<SupervisionRecord | undefined>(path))
  if (!reply.success) return reply
  const { planName, groupName } = reply.data
  return done(newRecord({ ...reply.data, groupName: planName || groupName }))
}
export async function getRecord(id = ''): Promise<Result<Loaded>> {
  // Neither request needs the other's answer, so they run together. If either fails, the whole
  // record counts as not loaded, rather than appearing without its violations.
  const [reply, violations] = await Promise.all([getWritten(id), getViolations(id)])
  if (!reply.success) return reply
  if (!violations.success) return violations
  const record = reply.data
  // `Promise.all` keeps the photos in the order of their ids. A rejection here isn't turned into a
  // failed `Result` but passes on to the caller.
  const imageList = await Promise.all((record.attachmentIds ?? []).map(storedItem))
  return done({ record, imageList, violations: violations.data })
}
