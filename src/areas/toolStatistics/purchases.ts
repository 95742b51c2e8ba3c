import type { Code } from '@/common/code'
import type { CardHead, Field } from '@/components/card/fields'

/** An order by which tools were bought, and how many of them have a record by now. */
export interface Purchase {
  ebeln: string
  /** Names of a unit and of one below it. */
  orgId?: string
  orgIdSub?: string
  name1?: string
  afnam?: string
  backNum?: number
  buyNum?: number
  harvestNum?: number
  unBuildNum?: number
  aedat?: string
  expCenterId?: Code
  /** 1 while tools are still recorded. */
  buyerStatus?: Code
}
export const purchaseHead: CardHead<Purchase> = {
  title: ({ ebeln }) => ebeln,
  where: ({ orgId, orgIdSub }) => [[orgId, orgIdSub].filter(Boolean).join(' >> ')],
  state: ({ buyerStatus }) =>
    String(buyerStatus) === '1' ? { text: '建档中', tone: 'busy' } : { text: '建档完成', tone: 'good' },
}
export const purchaseFields: Field<Purchase>[] = [
  { label: '采购组织', key: 'name1' },
  { label: '采购人', key: 'afnam' },
  { label: '返厂数量', key: 'backNum' },
  { label: '采购数量', key: 'buyNum' },
  { label: '建档数量', key: 'harvestNum' },
  { label: '未建档数量', key: 'unBuildNum' },
  { label: '采购时间', key: 'aedat' },
  { label: '是否关联', value: ({ expCenterId }) => (expCenterId ? '是' : '否') },
]

/** What was bought by one line of an order. */
export interface PurchaseLine {
  ebeln?: string
  txz01?: string
  categoryName?: string
  matnr?: string
  menge?: Code
  afnam?: string
}
export const lineHead: CardHead<PurchaseLine> = { title: ({ txz01 }) => txz01 }
export const lineFields: Field<PurchaseLine>[] = [
  { label: '器具类型', key: 'categoryName' },
  { label: '物料编码', key: 'matnr' },
  { label: '采购数量', key: 'menge' },
]
export const unitLineFields: Field<PurchaseLine>[] = [
  { label: '凭证号', key: 'ebeln', copies: true },
  ...lineFields,
  { label: '采购人', key: 'afnam' },
]
