/*
 * Holds what the buyers' side shows of an order, its lines and its tools, and the requests that
 * read or change them. The count fields read their numbers through `num`, so a missing one shows
 * as 0. Changes go out through `changeClaim`, while lines and tools are read through `allRecords`.
 * `addingLine` joins the two ways: it saves a line and tells how to find it again among the lines
 * of its order.
 */
import { allRecords } from '@/areas/tools/choices'
import { distributionStatus, needStatus, stateOf } from '@/areas/tools/wmqDicts'
import { same, type Code } from '@/common/code'
import { wmqRequest, type WmqPage } from '@/common/into/wmqApi'
import { listed, type Operation } from '@/common/operation'
import { failed, foundOf, type Result } from '@/common/result'
import type { CardHead, Field } from '@/components/card/fields'
import { holds } from '@/composables/useSend'
import { needHead, type NeedDetail, type NeedOrder } from './need'

// The same orders on the buyers' side, which knows them by their `id`.

export interface Claim extends NeedOrder {
  orgName?: string
  applyByName?: string
  reviewByName?: string
  review2ByName?: string
  /** Taken away by the team. */
  toAllocateNum?: Code
}
export interface ClaimLine extends NeedDetail {
  manufacturerName?: string
  /** The account that a helmet is for. */
  applianceUser?: string
  reviewNum?: Code
  /** What the centre has of it. */
  backupNum?: Code
  toAllocateNum?: Code
  allocateStationNum?: Code
}
/** A tool that the centre has handed out for the order. */
export interface ClaimTool {
  applianceId?: string
  categoryName?: string
  specName?: string
  allocateStatus?: Code
  collectStatus?: Code
  createTime?: string
  receiveTime?: string
  inStationTime?: string
}

/**
 * The same head as on the team's side, but the codes of `needStatus` are looked up in another
 * table than `listHead` uses.
 */
export const claimHead: CardHead<Claim> = needHead(needStatus)

/**
 * Null and undefined count as 0; text that is no number would give NaN.
 */
const num = (value?: Code) => Number(value ?? 0)
/**
 * `total` goes into the middle of each label: counts() gives 申领数量 and counts('总') gives 申领总数量.
 * Orders and lines are read by the same members, so one set of fields serves both.
 */
const counts = (total = ''): Record<string, Field<Claim & ClaimLine>> => ({
  needed: { label: `申领${total}数量`, value: ({ needNum }) => num(needNum) },
  passed: { label: `审批${total}数量`, value: ({ reviewNum }) => num(reviewNum) },
  handed: { label: `已配发${total}数量`, value: ({ allocateNum }) => num(allocateNum) },
  collected: { label: `已领取${total}数量`, value: ({ toAllocateNum }) => num(toAllocateNum) },
  stored: { label: `已入库${total}数量`, value: ({ allocateStationNum }) => num(allocateStationNum) },
})
const { needed, passed, handed, collected, stored } = counts()
const when: Field<Claim> = { label: '需求时间', key: 'applyDate' }
/** What somebody reads who approves it, or takes its tools in. */
export const reviewFields: Field<Claim>[] = [
  { label: '需求单号', key: 'id', copies: true },
  { label: '申领班组', key: 'orgName', when: ({ orgName }) => orgName },
  { label: '申领人', key: 'applyByName', when: ({ applyByName }) => applyByName },
  when,
  { ...needed, label: '需求数量' } as Field<Claim>,
  passed as Field<Claim>,
  { ...handed, label: '已配发数' } as Field<Claim>,
  { ...stored, label: '已入库数' } as Field<Claim>,
]
/**
 * Object.values keeps the order in which `counts` names its members, so moving one there also
 * moves its row here.
 */
export const claimFields: Field<Claim>[] = [
  { label: '申领单号', key: 'id', copies: true },
  { label: '申领人', key: 'applyByName' },
  { label: '申领时间', key: 'applyDate' },
  { label: '部门审核人', key: 'reviewByName' },
  { label: '安监审核人', key: 'review2ByName' },
  ...(Object.values(counts('总')) as Field<Claim>[]),
]
export const claimDetailFields: Field<Claim>[] = [{ label: '班组名称', key: 'orgName' }, ...claimFields]

export const claimLineHead: CardHead<ClaimLine> = {
  title: ({ categoryName }) => categoryName,
  where: ({ specName, voltage, manufacturerName }) => [specName, voltage, manufacturerName],
}
export const claimLineFields: Field<ClaimLine>[] = [
  needed,
  passed,
  { label: '中心备品数量', value: ({ backupNum }) => num(backupNum) },
  handed,
  collected,
  stored,
] as Field<ClaimLine>[]
export const claimToolHead: CardHead<ClaimTool> = {
  title: ({ categoryName }) => categoryName,
  where: ({ specName }) => [specName],
  state: ({ allocateStatus }) => stateOf(distributionStatus, allocateStatus),
}
export const isStored = ({ allocateStatus }: ClaimTool): boolean => same(allocateStatus, '2')
export const claimToolFields: Field<ClaimTool>[] = [
  {
    label: '器具ID',
    key: 'applianceId',
    // The colour follows `collectStatus`, whereas the state in the head and `isStored` go by
    // `allocateStatus`.
    color: ({ collectStatus }) => (same(collectStatus, '7') ? 'var(--good)' : undefined),
  },
  { label: '配发时间', key: 'createTime' },
  { label: '领取时间', key: 'receiveTime' },
  { label: '入库时间', key: 'inStationTime' },
]

const path = '/wmq/api/buyer'
export const claimsPath = `${path}/intoBuyerNeed/viewList`
export const claimLinesPath = `${path}/intoBuyerNeedDetail/viewList`
export const claimToolsPath = `${path}/intoBuyerNeedAllocate/viewList`

/**
 * `action` is the rest of the path after the buyers' part: 'intoBuyerNeedDetail/saveOrUpdate' is
 * posted to /wmq/api/buyer/intoBuyerNeedDetail/saveOrUpdate.
 */
export const changeClaim = (action: string, body: object): Promise<Result<unknown>> =>
  wmqRequest.post(`${path}/${action}`, body)
export const saveClaimLine = (line: object): Promise<Result<unknown>> =>
  changeClaim('intoBuyerNeedDetail/saveOrUpdate', line)

/** The list has more of it than it was asked for: the order is the one of this id. */
export async function getClaim(id: string): Promise<Result<Claim>> {
  const reply = await wmqRequest.get<WmqPage<Claim> | undefined>(claimsPath, { page: 1, pageSize: 50, id })
  if (!reply.success) return reply
  // Taking the first record instead could show a different order. When no record has the id, the
  // caller gets a failure, not an empty success.
  const found = reply.data?.records?.find(claim => same(claim.id, id))
  return found ? { success: true, data: found } : failed('refused', '没有找到相关记录')
}
/** One query asks for the order and for its tools. */
export const stockingQuery = (id: string) => ({ needOrder: id, status: '', id })
/**
 * Here the server is asked for the one order, so no list is searched. The reply may come without
 * data, which `foundOf` has to settle before a `Claim` can be promised.
 */
export const getStocking = (id: string): Promise<Result<Claim>> =>
  wmqRequest
    .get<Claim | undefined>(`${path}/intoBuyerNeed/getById`, { page: 1, pageSize: 50, ...stockingQuery(id) })
    .then(foundOf)

export const claimLines = (needOrder: string): Promise<Result<ClaimLine[]>> =>
  allRecords<ClaimLine>(claimLinesPath, { needOrder }, 100)
export const claimTools = (id: string): Promise<Result<ClaimTool[]>> =>
  allRecords<ClaimTool>(claimToolsPath, stockingQuery(id), 50)

/**
 * Callers may send further members. These are the ones read here: `needOrder` finds the lines
 * again, the other two make up the text of `about`.
 */
type NewLine = { categoryName?: string; needNum: number; needOrder: string } & object
/** Adds a line to an order that is reviewed. Nothing on it tells who has added it. */
export const addingLine = <L extends NewLine>(told: (keyof L)[]): Operation<L> => ({
  send: saveClaimLine,
  // Reads the lines of the order anew and measures each against the members named in `told`. With
  // ['specId', 'needNum'] and a line of spec 3 and 2 pieces, a row is held against { specId: 3,
  // needNum: 2 } and nothing else. A member that the server does not give back as it was sent
  // should stay out of `told`, or the new line may not be recognised.
  traces: async line =>
    listed(
      await claimLines(line.needOrder),
      row => row.needDetailId,
      row => holds(row, Object.fromEntries(told.map(name => [name, line[name]]))),
    ),
  makes: true,
  // Without a category the general word stands in: a `needNum` of 2 reads 器具 2件.
  about: ({ categoryName = '器具', needNum }) => `${categoryName} ${needNum}件`,
  doubles: {},
})
