import { nameOfTool, toolIdOf, type StoreTool } from '@/areas/toolStores/rows'
import { takenSince } from '@/areas/toolStores/takenSince'
import { codeText, same, type CodeLike } from '@/common/code'
import { toolServer } from '@/common/into/api'
import { asToolUser, getToolServerUser } from '@/common/into/userInfo'
import type { TimeValue } from '@/common/public/dates'
import { reached, type Operation } from '@/common/operation'
import { done, failed, listOf, together, type Result } from '@/common/result'
import { personInfo } from '@/common/session'
import type { Field, State } from '@/components/card/fields'
import { getStoreList, getStoreRows } from '@/composables/getRows'
import type { Next } from '@/composables/usePagedList'
import { ask } from '@/platform/ui'

// Patrols of stores on the tool server. Some members are misspelt there.

const base = '/into/api/inspect/manage/'

/** A row of the lists: the open task of a group, or the patrol of a store. */
export interface PatrolRow {
  groupId?: string
  groupName?: string
  /** Of a task: the period that it is for, its start, and the stores that are left. */
  quarterSpect?: string
  inpectStartTime?: string
  stationCount?: CodeLike
  inspectNum?: string
  name?: string
  inspectBy?: string
  inspectDate?: TimeValue
  stationStatus?: string
  followNum?: CodeLike
  /** The store: while bad tools are to be looked at again, and when all is done. */
  stationId?: string
  id?: string
}
/** What a patrol is about. */
export interface PatrolHead extends PatrolRow {
  inspectNUum?: string
  orgName?: string
  companyName?: string
  departmentName?: string
  stationName?: string
}
const numberOf = ({ inspectNum, inspectNUum }: PatrolHead): string => inspectNum ?? inspectNUum ?? ''

/** Under which name the findings are kept until they are reported. */
export const draftOfPatrol = (head: PatrolHead, again: boolean): string =>
  `patrol ${numberOf(head)} ${head.stationId} ${again ? 1 : 0}`

const patrolLists = { waiting: 'listWait', again: 'supplementList', finished: 'listHead' } as const
export type PatrolStage = keyof typeof patrolLists
export const getPatrols = (stage: PatrolStage, next?: Next, query: object = {}) =>
  asToolUser(userId => getStoreRows<PatrolRow>(base + patrolLists[stage], next, { ...query, userId }))

export async function getPatrolHead(stationId: string): Promise<Result<PatrolHead>> {
  const reply = await getStoreList<PatrolHead>(`${base}listInspectStat`, { stationId })
  if (!reply.success) return reply
  const [head] = reply.data
  return head ? done(head) : failed('refused', '该库房没有待巡检任务')
}

/** How many tools of a kind there are. */
export interface PatrolTypeCount {
  categoryName?: string
  specName?: string
  waitCount?: CodeLike
  stationCount?: CodeLike
  usageCount?: CodeLike
}
export const getTypeCounts = (head: PatrolHead, again: boolean): Promise<Result<PatrolTypeCount[]>> =>
  getStoreList(`${base}listTypeStat`, {
    ...{ inspectNum: numberOf(head), stationId: head.stationId },
    ...(again && { flag: '1' }),
  })

/** A tool of a patrol, and what was found. */
export interface PatrolTool extends StoreTool {
  /** 0 is fit, 1 is not. */
  status?: CodeLike
  reason?: string
  applianceStatus?: CodeLike
  inspectStandardDescribe?: string
  inspectResultList?: { text: string }[] | null
  applyScrap?: CodeLike
}
/** Their `id` is the line's, and travels back as it came. */
export const getPatrolTools = async (stationId = '', again = false): Promise<Result<PatrolTool[]>> =>
  listOf(await toolServer.get<PatrolTool[] | null>(`${base}list`, { stationId, status: again ? 1 : 0 }))
export const getFinishedTools = ({ inspectNum, id: stationId }: PatrolRow): Promise<Result<PatrolTool[]>> =>
  getStoreList(`${base}finishList`, { inspectNum, stationId })

/** What somebody found about a tool. */
export interface Finding {
  status: 0 | 1
  /** One of those that are offered, or the own words behind 其他. */
  reason: string
  /** The tool's place in the list, counted from 1; only where it was scanned. */
  xuhao?: number
}
const otherReason = '其他'
export const reasonsOf = ({ inspectResultList }: PatrolTool): string[] =>
  inspectResultList?.length ? inspectResultList.map(({ text }) => text) : [otherReason]
/** The chip that stands for a reason: one's own words are behind 其他. */
export const chipOf = (tool: PatrolTool, reason: string): string =>
  !reason || reasonsOf(tool).includes(reason) ? reason : otherReason
export const isOwnWords = (chip: string): boolean => chip === otherReason

/**
 * How the server had it before anybody looked; without a reason the first one counts. Where it tells no result, the tool's
 * own state 巡视异常 does.
 */
export function startOf(tool: PatrolTool): Finding {
  const isBad = codeText(tool.status) ? same(tool.status, 1) : same(tool.applianceStatus, 2)
  return { status: isBad ? 1 : 0, reason: tool.reason || (isBad ? (reasonsOf(tool)[0] ?? '') : '') }
}

/** What somebody has found in a store. */
export interface Findings {
  /** By the tool's id; who is missing was not looked at. */
  found: Record<string, Finding>
  /** What was reported as bad, and can be sent for a test. */
  bad: string[]
  /** The server has findings of this page, which may be changed. */
  isReported?: boolean
  /** When the store had been reported last, as these were begun. */
  since?: string
}

export interface Found {
  tool: PatrolTool
  finding: Finding
}
/** Everything travels back, with the findings. A centre is named when bad tools are sent for a test. */
async function transact(
  tools: Found[],
  isAbnormal: boolean,
  expCenterId: string | null,
): Promise<Result<unknown>> {
  const user = await getToolServerUser()
  if (!user.success) return user
  return asToolUser(userId =>
    toolServer.post(
      `${base}inspectTransact`,
      tools.map(({ tool, finding: { status, reason, xuhao } }) => ({
        ...tool,
        ...(xuhao && { xuhao }),
        status,
        reason: status ? reason : tool.reason,
        reasonTextarea: status ? reason : (tool.reason ?? ''),
        applyScrap: tool.applyScrap ?? 1,
        isLayer: true,
        expCenterId,
        // Whether this is for a test, not whether the tool is fit.
        isNormal: expCenterId !== null,
        userId,
        isAbnormal,
      })),
    ),
  )
}

interface PatrolReport {
  head: PatrolHead
  /** Only bad tools were looked at, once more. */
  again: boolean
  /** This page has reported before, these as bad, and something was changed. */
  reported?: string[]
  tools: Found[]
}
const isBad = ({ finding }: Found) => finding.status
export const badIds = (tools: Found[]): string[] => tools.filter(isBad).map(({ tool }) => toolIdOf(tool))
/** The patrol as somebody has reported it. */
async function getReported(
  head: PatrolHead,
  stages: PatrolStage[] = ['again', 'finished'],
): Promise<Result<PatrolRow | undefined>> {
  const reply = await together(...stages.map(stage => getPatrols(stage)))
  if (!reply.success) return reply
  return done(reply.data.flatMap(({ rows }) => rows).find(row => row.inspectNum === numberOf(head)))
}
const dateOf = (patrol?: PatrolRow) => codeText(patrol?.inspectDate)
/** When a store whose bad tools are to be looked at again was reported last. */
export async function lastReport(head: PatrolHead): Promise<Result<string>> {
  const patrol = await getReported(head, ['again'])
  return patrol.success ? done(dateOf(patrol.data)) : patrol
}
/**
 * The report that goes out. Somebody may have looked at the bad tools again since these findings were begun; only the date
 * of the patrol tells it. What he found bad becomes fit only where the user says so, and what he found fit isn't bad
 * again because nobody has looked at it here.
 */
export async function reportable(
  report: PatrolReport,
  findings: Findings,
  /** This page has sent something before. */
  isTried: boolean,
): Promise<Result<PatrolReport>> {
  const { head, again, reported: own, tools } = report
  if (!again && !own) return done(report)
  const reply = await together(getReported(head, ['again']), getPatrolTools(head.stationId, true))
  if (!reply.success) return reply
  const [patrol, known] = reply.data
  const isListed = ({ tool }: Found) => known.some(each => toolIdOf(each) === toolIdOf(tool))
  const isOwn = isTried && patrol?.inspectBy === personInfo()?.name
  if (dateOf(patrol) !== findings.since && !isOwn) {
    // What only he has reported stays as it is in any case.
    const fit = tools.filter(
      each => !isBad(each) && isListed(each) && (!own || own.includes(toolIdOf(each.tool))),
    )
    const question = {
      title: `${fit.length} 件器具仍登记为异常`,
      content: `${patrol?.inspectBy || '他人'}已再次巡检该库房，仍要改为正常吗？`,
      about: fit.map(({ tool }) => `${nameOfTool(tool)} ${toolIdOf(tool)}`).join('\n'),
      confirmText: '改为正常',
      cancelText: '返回核对',
    }
    if (fit.length && !(await ask(question))) return failed('unsent', '')
    findings.since = dateOf(patrol)
  }
  const isLeft = (each: Found) => !isBad(each) || findings.found[toolIdOf(each.tool)] || isListed(each)
  return done({ ...report, tools: tools.filter(isLeft) })
}
/** The findings of a patrol, which then names who has reported them, and when. */
export const reporting: Operation<PatrolReport> = {
  async send({ head, again, reported: own, tools }) {
    // What a colleague has found bad must not become fit again: he may have been quicker, or have added to this report.
    const there = await getPatrolTools(head.stationId, again || !!own)
    if (!there.success) return { ...there, why: 'unsent', message: there.message || '请求失败，请稍后再试' }
    const ids = there.data.map(toolIdOf)
    if (!tools.length || (!own && !ids.length)) return failed('refused', '该库房已由他人巡检，请返回核对')
    const theirs = own ? ids.filter(id => !own.includes(id)) : []
    const sent = tools.filter(each => isBad(each) || !theirs.includes(toolIdOf(each.tool)))
    return transact(sent, tools.some(isBad) || !!theirs.length, null)
  },
  async traces({ head, tools }) {
    const patrol = await getReported(head)
    if (!patrol.success) return patrol
    if (patrol.data?.inspectBy !== personInfo()?.name) return done([])
    // The list tells which tools are bad, but not always why.
    const bad = await getPatrolTools(head.stationId, true)
    if (!bad.success) return bad
    const isSaid = ({ tool, finding }: Found) =>
      bad.data.some(
        known =>
          toolIdOf(known) === toolIdOf(tool) && [undefined, null, '', finding.reason].includes(known.reason),
      )
    const isOwn = bad.data.length === badIds(tools).length && tools.filter(isBad).every(isSaid)
    return done(isOwn ? [String(patrol.data?.inspectDate)] : [])
  },
  /** A store that is looked at once more has the name of its first patrol until then. */
  async others({ head, again, reported: own }) {
    const patrol = again || own ? undefined : await getReported(head)
    const by = patrol?.success ? patrol.data?.inspectBy : undefined
    return by && by !== personInfo()?.name ? `该库房已由${by}巡检，请返回核对` : undefined
  },
  makes: true,
}

/**
 * What somebody has found bad in a store that a colleague has reported before him, and nobody else has. It can still be
 * reported; what he found fit can't, as it says less than what the colleague found. The tools are those that he looked at.
 */
export async function foundAlone({ head, again, tools }: PatrolReport): Promise<Result<Found[]>> {
  const reply = await together(getPatrolTools(head.stationId, again), getPatrolTools(head.stationId, true))
  if (!reply.success) return reply
  const [open, known] = reply.data
  if (open.length) return done([])
  const bad = tools.filter(each => isBad(each) && !known.some(tool => toolIdOf(tool) === toolIdOf(each.tool)))
  // Those that were sent to a test are bad already, too.
  const gone = await takenSince(bad.map(({ tool }) => ({ ...tool, id: toolIdOf(tool) })))
  return done(bad.filter(({ tool }) => !gone.some(({ id }) => id === toolIdOf(tool))))
}
/** What is said where nothing takes them any more. */
export const unreported = '异常器具未能上报，请停用并告知库房负责人'
/** Bad tools beside those that a colleague has reported. */
export const reportingBad: Operation<{ stationId?: string; tools: Found[] }> = {
  send: ({ tools }) => transact(tools, true, null),
  ...reached(
    ({ stationId }: { stationId?: string; tools: Found[] }) => getPatrolTools(stationId, true),
    (known, { tools }) => tools.every(({ tool }) => known.some(each => toolIdOf(each) === toolIdOf(tool))),
  ),
}

interface PatrolTest {
  stationId?: string
  expCenterId: string
  centreName: string
  tools: Found[]
}
/** Bad tools are sent for a test. Then they are off the list, and nobody tells to which centre. */
export const sendingToTest: Operation<PatrolTest> = {
  send: ({ tools, expCenterId }) => transact(tools, true, expCenterId),
  ...reached(
    ({ stationId }: PatrolTest) => getPatrolTools(stationId, true),
    (left, { tools }) => !left.some(each => tools.some(({ tool }) => toolIdOf(tool) === toolIdOf(each))),
  ),
  about: ({ centreName, tools }) => `${tools.length}件异常器具送检：${centreName}`,
}

/** This server has its own states of tools. */
const states =
  '可使用 使用中 巡视异常 超期未检 待试验 试验中 待配发 已配发 待报废 已返厂 报废出库 新品待分拣 即将到期'.split(
    ' ',
  )

export const headFields: Field<PatrolHead>[] = [
  { label: '表单号', value: numberOf },
  { label: '巡检人', key: 'inspectBy' },
  { label: '所属公司', value: ({ orgName, companyName }) => orgName || companyName },
  { label: '所属部门', key: 'departmentName' },
  { label: '所属库房', value: ({ name, stationName }) => name || stationName },
]
export const toolLines: Field<PatrolTool>[] = [
  { label: '器具ID', value: toolIdOf },
  { label: '器具状态', value: tool => states[Number(codeText(tool.applianceStatus) || NaN)] },
  { label: '所属库房', key: 'stationName' },
  { label: '巡视标准', key: 'inspectStandardDescribe' },
]
export const findingState = ({ status, reason }: Finding): State =>
  status ? { text: reason ? `异常：${reason}` : '异常', tone: 'bad' } : { text: '正常', tone: 'good' }
/** What the server has on record: a tool without a result is not called fit. */
export const recordedState = ({ status, reason = '' }: PatrolTool): State | undefined => {
  const known = ([0, 1] as const).find(each => same(status, each))
  return known === undefined ? undefined : findingState({ status: known, reason })
}
