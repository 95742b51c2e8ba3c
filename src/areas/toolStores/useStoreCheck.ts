import { shallowRef } from 'vue'
import { codeText, same, type CodeLike } from '@/common/code'
import { distance, toGcj02, wgs84 } from '@/common/util/geography'
import { getStoreRows } from '@/composables/getRows'
import { usePage } from '@/platform/pages'
import { positionFix } from '@/platform/position'
import { scanCode } from '@/platform/scan'
import { ask, busy } from '@/platform/ui'
import { tell } from './useStep'

/** A store as the tool server tells it. */
export interface StoreRecord {
  id: string
  /** What its own code says. */
  code?: string
  name?: string
  departmentShort?: string
  groupShort?: string
  principalName?: string
  /** "longitude,latitude", as it was chosen on a map. */
  location?: string
  /** In metres. */
  range?: CodeLike
}
export const getStore = async (id: string) => {
  const reply = await getStoreRows<StoreRecord>(
    '/into/api/common/station/app/station/list/{userId}',
    undefined,
    {
      id,
    },
  )
  return reply.success ? { ...reply, data: reply.data.rows[0] } : reply
}

/**
 * Where the phone is, in the system of the store's place: that of maps. Places that were saved earlier are in the
 * phone's own, some 500 m beside it, and nobody can collect them anew: the nearer of the two counts.
 */
export function placeNear(fix: { longitude: number; latitude: number }, [x = 0, y = 0]: number[]) {
  const metres = ([longitude, latitude]: readonly [number, number]) => distance(latitude, longitude, y, x)
  const onMap = toGcj02(wgs84(fix.longitude, fix.latitude))
  const asTold = [fix.longitude, fix.latitude] as const
  const place = metres(asTold) < metres(onMap) ? asTold : onMap
  return { place, metres: metres(place) }
}

/** Proves by its code and the phone's place that somebody stands at a store of these tools. */
export function useStoreCheck(storeIds: () => CodeLike[]) {
  const page = usePage()
  /** The store, and the phone's latitude and longitude there. */
  const at = shallowRef<{ store: StoreRecord; place: string }>()

  async function check() {
    // The phone looks for its place while the code is scanned.
    const asked = positionFix()
    const code = await scanCode()
    if (!code) return
    const [fix, reply] = await busy('加载中', () => Promise.all([asked, getStore(code)]))
    if (!reply.success) return tell(reply.message || '加载失败')
    const store = reply.data
    if (!store) return tell('该二维码非库房二维码')
    if (!storeIds().some(id => same(id, store.id))) return tell('待归库器具不属于该库房，请重新确认')
    const location = (store.location ?? '').split(',').map(Number)
    if (!location[0] || !location[1] || !Number(store.range)) return tell('该库房未采集位置，无法定点归库')
    if (!fix) {
      at.value = undefined
      return tell('定位失败，请打开定位服务后重试')
    }

    const { place, metres } = placeNear(fix, location)
    const isNear = metres <= Number(store.range)
    at.value = isNear ? { store, place: `${fix.latitude},${fix.longitude}` } : undefined
    const content = isNear ? '定位成功' : '定位失败'
    if (await ask({ title: '提示', content, confirmText: '查看' }))
      void page.open('pages/into/appliances/appliancesStore/appliances-storeinfo', {
        id: code,
        status: isNear ? 0 : 1,
        location: codeText(store.location),
        place: place.join(),
      })
  }
  return { at, check }
}
