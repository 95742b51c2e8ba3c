import { ref, shallowRef, watch } from 'vue'
import { formatDate } from '@/common/public/dates'
import { peek } from '@/common/storage'
import { addressOf } from '@/common/util/addresses'
import { checkOpenGps, getPosition } from '@/common/util/positions'
import { useOffline } from '@/composables/useOffline'
import { now, today } from '@/platform/clock'
import { onShow, usePage } from '@/platform/pages'
import { toast } from '@/platform/ui'
import type { Site } from './site'

const unknown = '无位置信息'
/** Coming back after a while may mean another place. */
const fresh = 120_000

/** Where the person stands: by satellite, with an address while there is a network. */
export function useSite() {
  const page = usePage()
  const offline = useOffline()
  const site = shallowRef<Site>({ location: '' })
  const locating = ref(false)
  let taken = 0

  function lastKnown(): Site {
    const known = peek('locationStorageInfo')
    if (known?.time.slice(0, 10) !== formatDate(today())) return { location: unknown }
    const { coordinateX: longitude, coordinateY: latitude, storage_location: location = unknown } = known
    return { longitude, latitude, location, startPositionType: 'app' }
  }

  async function refresh(tell = true): Promise<void> {
    if (locating.value) return
    locating.value = true
    const fix = await getPosition()
    const place = fix.success && !offline.value ? await addressOf(fix.data) : undefined
    locating.value = false
    taken = now()
    if (place) {
      site.value = { ...place, startPositionType: 'app' }
      if (tell) toast('定位刷新成功')
    } else if (offline.value) site.value = lastKnown()
    else {
      // Enough for a submission that is kept on the phone.
      if (fix.success && !site.value.location)
        site.value = { ...lastKnown(), location: '', startPositionType: 'app' }
      if (!tell) return
      if (fix.success) toast('地址获取失败，请稍后刷新定位')
      else if (await checkOpenGps()) toast(fix.message)
    }
  }
  watch(offline, () => {
    if (!site.value.location || site.value.location === unknown) void refresh(false)
  })

  onShow(() => {
    if (now() - taken > fresh) void refresh(false)
  })
  page.on('selLocation', ({ longitude, latitude, address }) => {
    site.value = {
      longitude: Number(longitude),
      latitude: Number(latitude),
      location: String(address ?? ''),
      startPositionType: 'app',
      picked: true,
    }
  })
  return { site, locating, refresh }
}
