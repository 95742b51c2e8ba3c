/*
 * Shows companies that are barred from work for a while, with the entries behind each, and lets an
 * entry be proved or released. List rows and entries name their members differently but share
 * stateOf, so a state looks alike in both. Proving and releasing first read the entry afresh
 * through entryOf, because the attachments it has by then are sent along, and read it again to see
 * whether the change arrived.
 */
import { get, post, withQuery } from '@/common/httpServiceZQ'
import { valued, type Operation } from '@/common/operation'
import { done, listOf, type Result } from '@/common/result'
import type { CardHead, Field, State } from '@/components/card/fields'
import { fixed, pairs, type FilterField } from '@/components/filter/fields'
import { isBarred } from './negatives'

/** A company that may not work for a while, as the statistics service lists it. */
export interface CompanyNegativeRow {
  DATA_ID: string
  DATA_NAME?: string
  LEVEL_NAME?: string
  RELEASE_UNIT_NAME?: string
  STATE?: string
}
/** Why, since when, and what shows that it may work again. */
export interface CompanyNegative {
  id: string
  state?: string
  dataName?: string
  areaName?: string
  attachmentIds?: string[]
  receiveAttachmentIds?: string[]
}

/**
 * Whatever isBarred does not recognise is shown as released, so a new barring state has to be
 * added there.
 */
const stateOf = (state?: string): State =>
  isBarred(state) ? { text: '待纳入', tone: 'bad' } : { text: '已解除', tone: 'good' }

export const companyHead: CardHead<CompanyNegativeRow> = {
  title: ({ DATA_NAME }) => DATA_NAME,
  where: ({ RELEASE_UNIT_NAME }) => [RELEASE_UNIT_NAME],
  state: ({ STATE }) => stateOf(STATE),
}
export const companyFields: Field<CompanyNegativeRow>[] = [
  { label: '惩处范围', key: 'LEVEL_NAME' },
  { label: '发布时间', key: 'RELEASE_TIME' },
  { label: '提示时间', key: 'CREATE_TIME' },
  { label: '解除时间', key: 'ELIMINATE_TIME' },
]

export const companyConditions: FilterField[] = [
  { kind: 'text', label: '责任区域', key: 'AREA_NAME' },
  { kind: 'text', label: '企业名称', key: 'DATA_NAME' },
  fixed('惩处范围', 'LEVEL_NAME', pairs('省级=省级 市级=市级')),
  fixed('状态', 'STATE', pairs('未解除=STOP_WORK 已解除=RESUME_WORK')),
]

export const entryHead: CardHead<CompanyNegative> = {
  title: ({ dataName }) => dataName,
  where: ({ areaName }) => [areaName],
  state: ({ state }) => stateOf(state),
}
export const entryFields: Field<CompanyNegative>[] = [
  { label: '队伍名称', key: 'teamNames' },
  { label: '年累计记分', key: 'currentYearDeducted' },
  { label: '发布人', key: 'name' },
  { label: '发布单位', key: 'groupPathName' },
  { label: '发布日期', key: 'createTime' },
  { label: '解除日期', key: 'eliminateTime' },
]

export const getEntries = async (dataId: string): Promise<Result<CompanyNegative[]>> =>
  listOf(await get<CompanyNegative[] | null>('/quv-otp/new_negative_query/detail', { dataId }))

/**
 * Picks the entry out of all those of the company. A success holding undefined means that the
 * entry is not among them, which callers must tell apart from a failed reply.
 */
const entryOf = async (dataId: string, id: string) => {
  const reply = await getEntries(dataId)
  return reply.success ? done(reply.data.find(entry => entry.id === id)) : reply
}

/** A company may work again. What proves that goes with it, also what a colleague has added meanwhile. */
export const releasing = (dataId: string): Operation<string> => ({
  async send(id) {
    // If the entry cannot be read, nothing is sent, since its present attachments would be
    // unknown.
    const now = await entryOf(dataId, id)
    if (!now.success) return now
    // The release travels as a POST whose query names the method delete; the body is the list of
    // attachment ids, empty if there are none.
    const path = withQuery('/quv-otp/new_negative/del/id', { id, _method: 'delete' })
    return post(path, now.data?.attachmentIds ?? [])
  },
  before: () => [],
  // An entry that is no longer found does not count as released; it must be there and not barred.
  traces: async id => valued(await entryOf(dataId, id), entry => !!entry && !isBarred(entry.state)),
})

/** What shows that it may. The server keeps only what is sent: the proofs that are there by now go along. */
export const proving = (dataId: string, id: string): Operation<string[]> => ({
  async send(fileIds) {
    const now = await entryOf(dataId, id)
    if (!now.success) return now
    // The set drops ids that are on both sides: a and b on the server with b and c added give a,
    // b, c.
    const proofs = [...new Set([...(now.data?.attachmentIds ?? []), ...fileIds])]
    return post(withQuery('/quv-otp/new_negative/secure/id', { id }), proofs)
  },
  before: () => [],
  // Every file sent must be on the entry; other attachments there do not matter. If the entry or
  // its list is missing, no file counts as arrived.
  traces: async fileIds =>
    valued(await entryOf(dataId, id), entry =>
      fileIds.every(fileId => entry?.attachmentIds?.includes(fileId)),
    ),
})
