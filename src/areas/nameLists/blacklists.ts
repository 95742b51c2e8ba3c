import { getDictText } from '@/common/businessServiceZQ/dictionary'
import type { CodeLike } from '@/common/code'
import type { Field } from '@/components/card/fields'
import { codes, filterFields, type FilterField } from '@/components/filter/fields'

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
