/*
 * Describes the blacklists of persons and of companies and the step that publishes or releases an
 * entry. The table blacklists holds what differs between the two, from addresses to filter
 * conditions, and settling takes its addresses from there by kind. Whether a step is done is
 * judged by the dictionary's name for the entry's state, both before sending and in the list
 * fetched afterwards.
 */
import { getDictText } from '@/common/businessServiceZQ/dictionary'
import type { CodeLike } from '@/common/code'
import { post, withQuery } from '@/common/httpServiceZQ'
import { listed, type Operation } from '@/common/operation'
import { done } from '@/common/result'
import type { Field } from '@/components/card/fields'
import { codes, filterFields, type FilterField } from '@/components/filter/fields'
import { getRows } from '@/composables/getRows'

/** Somebody, or a company, that may not work for the grid. */
export interface BlacklistEntry {
  id: string
  /** Of a person. */
  name?: string
  /** Of a company. */
  siteinfoName?: string
  releaseState?: CodeLike
  attachmentIds?: string[]
}

/**
 * Both lists end their conditions with these, so a change here shows in both.
 */
const common: FilterField[] = [
  codes('黑名单级别', 'blacklistLevel', 'PersonBlackLevel', false),
  codes('黑名单状态', 'releaseState', 'PersonBlackState', false),
  filterFields.beginDate,
  filterFields.endDate,
]

/** The two lists are one but for this. */
export const blacklists = {
  person: {
    list: '/quv-otp/extra/black_list_persons/_query',
    change: '/quv-otp/persons/blackId/type/black_list',
    help: 'SUB_HQD_RY_LIST',
    noAttachment: '暂无个人黑名单附件',
    title: ({ name }: BlacklistEntry) => name,
    fields: [
      { label: '职务', key: 'personSiteinfoRole', dict: 'PersonSiteinfoRole' },
    ] as Field<BlacklistEntry>[],
    conditions: [
      { kind: 'text', label: '姓名', key: 'name' },
      codes('职务', 'personSiteinfoRole', 'PersonSiteinfoRole', false),
      ...common,
    ] as FilterField[],
  },
  company: {
    list: '/quv-otp/extra/black_list_company/_query',
    change: '/quv-otp/company/blackId/type/black_update',
    help: 'SUB_HQD_QY_LIST',
    noAttachment: '暂无企业黑名单附件',
    title: ({ siteinfoName }: BlacklistEntry) => siteinfoName,
    fields: [
      { label: '统一信息码', key: 'creditcode' },
      { label: '法人代表', key: 'legalRepresentative' },
    ] as Field<BlacklistEntry>[],
    conditions: [
      { kind: 'text', label: '企业名称', key: 'siteinfoName' },
      { kind: 'text', label: '法人代表', key: 'legalRepresentative' },
      ...common,
    ] as FilterField[],
  },
}

export const stateName = ({ releaseState }: BlacklistEntry): string =>
  getDictText('PersonBlackState', releaseState)

/**
 * The key is sent to the server as the type; the word is also part of the state's name that isIn
 * looks for.
 */
export const steps = { 1: '发布', 2: '解除' }
/**
 * Type 1 is done when the name reads 已发布, type 2 when it reads 已解除. The dictionary must use
 * exactly these words, otherwise a finished step looks undone.
 */
const isIn = (type: keyof typeof steps, entry: BlacklistEntry) => stateName(entry) === `已${steps[type]}`
/** Publishes an entry or releases it. Only the words of the states tell whether that is done, by whomever. */
export const settling = (
  of: keyof typeof blacklists,
): Operation<{ type: keyof typeof steps; entry: BlacklistEntry }> => ({
  send: ({ type, entry }) => post(withQuery(blacklists[of].change, { blackId: entry.id, type })),
  // Gives the entry's id if it is already in the wanted state, and an empty list otherwise.
  before: ({ type, entry }) => (isIn(type, entry) ? [entry.id] : []),
  async traces({ type, entry: { id, name, siteinfoName } }) {
    const next = { page: 1, size: 50, offset: 0 }
    // Both names are passed on, although a person's entry is titled by one and a company's by the
    // other; a name the entry lacks is simply undefined.
    const reply = await getRows<BlacklistEntry>(blacklists[of].list, next, { name, siteinfoName })
    // Several entries can share a name, so the id must match too, and the state must be the one
    // the step leads to.
    const isMeant = (row: BlacklistEntry) => row.id === id && isIn(type, row)
    return reply.success ? listed(done(reply.data.rows), row => row.id, isMeant) : reply
  },
})
