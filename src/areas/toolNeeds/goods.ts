/*
 * Describes an article of the mall, the path of its list and the fields that show it. `goodsName`,
 * `manufacturerId` and `categoryName` are carried along but have no field here.
 */
import type { Code } from '@/common/code'
import type { Field } from '@/components/card/fields'

/** What the mall sells. */
export interface Goods {
  goodsName?: string
  goodsCode?: string
  materialCode?: string
  manufacturerId?: Code
  manufacturerName?: string
  specName?: string
  /**
   * Shown as 库存, the stock.
   */
  stationCount?: Code
  price?: Code
  categoryName?: string
}
export const goodsPath = '/wmq/api/buyer/intoBuyerGoods/viewList'
export const goodsFields: Field<Goods>[] = [
  { label: '规格', key: 'specName' },
  { label: '厂家名称', key: 'manufacturerName' },
  { label: '商品编码', key: 'goodsCode' },
  { label: '物料编码', key: 'materialCode' },
  { label: '库存', key: 'stationCount' },
  { label: '价格', key: 'price' },
]
