import { computed, shallowRef, watch } from 'vue'
import { compareNow, formatDate } from '@/common/public/dates'
import { addressOf } from '@/common/util/addresses'
import {
  checkOpenGps,
  getLocationStorageInfo,
  getPosition,
  latestFix,
  type Position,
} from '@/common/util/positions'
import { useOffline } from '@/composables/useOffline'
import { now, today } from '@/platform/clock'
import { onShow, usePage } from '@/platform/pages'
import { within } from '@/platform/patience'
import { toast } from '@/platform/ui'
import type { Site } from './site'

/** Coming back after a while may mean another place. */
const fresh = 120_000
/** At the edge of the network people go on with what the phone itself can tell. */
const addressPatience = 12_000
/** In metres. A place that was chosen by hand gives way to nothing less exact. */
const exact = 200

/** Where the person stands: by satellite, with an address while there is a network. */
export function useSite() {
  const page = usePage()
  const offline = useOffline()
  const site = shallowRef<Site>({ location: '' })
  let refreshedAt = 0
  const locating = computed(() => !!site.value.state?.startsWith('sought'))
  const isPlaced = () => site.value.longitude !== undefined
  const earlier = latestFix()

  /** What the phone has found for others meanwhile. Without a network, what it knew last is better than nothing, too. */
  function placeBefore(): Site {
    if (isPlaced()) return site.value
    const latest = latestFix()
    const known = latest !== earlier ? latest : offline.value ? getLocationStorageInfo() : undefined
    return known?.time.slice(0, 10) === formatDate(today())
      ? { ...known, startPositionType: 'app' }
      : site.value
  }

  async function refresh(asked = true): Promise<void> {
    if (locating.value) return
    const isAgain = !asked && !!refreshedAt
    const before = { ...placeBefore(), state: undefined }
    site.value = { ...before, state: isAgain && before.longitude === undefined ? 'sought again' : 'sought' }
    // Who has refused it is asked once, and when he wants it himself.
    const fix = await getPosition({ isQuiet: isAgain })
    const isVague = !!before.picked && fix.success && (fix.data.accuracy ?? 0) > exact
    const isUnnamed = before.longitude !== undefined && !before.location
    const unnamed = fix.success ? fix.data : isUnnamed ? (before as Position) : undefined
    const found =
      unnamed && !isVague && !offline.value
        ? await within(addressPatience, addressOf(unnamed), undefined)
        : undefined
    refreshedAt = now()
    // Chosen on the map in the meantime.
    if (!locating.value) return
    if (isVague) {
      site.value = before
      if (asked) toast('定位不够精确，保留所选位置')
      return
    }
    if (!fix.success) {
      const isOld = !!before.time && compareNow(before.time) > fresh
      site.value = { ...before, ...found, state: isOld ? 'outdated' : undefined }
      if (asked ? await checkOpenGps() : isOld) toast(fix.message, { duration: 3000 })
      return
    }
    const hasStayed = !found && !!fix.data.location && fix.data.location === before.location
    site.value = hasStayed ? before : { ...(found ?? fix.data), startPositionType: 'app' }
    const isComplete = !!found || offline.value
    if (isComplete && asked) toast('定位刷新成功')
    if (!isComplete && (asked || !hasStayed)) toast('地址获取失败，请稍后刷新定位')
  }
  watch(offline, there => {
    if (!there || !site.value.location) void refresh(false)
  })

  onShow(() => {
    if (now() - refreshedAt > fresh || !isPlaced()) void refresh(false)
  })
  page.on('selLocation', ({ longitude, latitude, location, time }) => {
    site.value = {
      longitude,
      latitude,
      system: 'map service',
      location,
      startPositionType: 'app',
      time,
      picked: true,
    }
  })
  return { site, locating, refresh }
}
