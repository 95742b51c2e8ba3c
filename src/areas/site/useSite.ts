import { computed, shallowRef, watch } from 'vue'
import { compareNow, formatDate } from '@/common/public/dates'
import { addressOf } from '@/common/util/addresses'
import { checkOpenGps, getLocationStorageInfo, getPosition } from '@/common/util/positions'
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

/** Where the person stands: by satellite, with an address while there is a network. */
export function useSite() {
  const page = usePage()
  const offline = useOffline()
  const site = shallowRef<Site>({ location: '' })
  let refreshedAt = 0

  /** Without a network, what the phone knew last is better than nothing. */
  function placeBefore(): Site {
    const known = site.value.longitude === undefined && offline.value ? getLocationStorageInfo() : undefined
    return known?.time.slice(0, 10) === formatDate(today())
      ? { ...known, startPositionType: 'app' }
      : site.value
  }

  async function refresh(asked = true): Promise<void> {
    if (site.value.state === 'sought') return
    const before = { ...placeBefore(), state: undefined }
    site.value = { ...before, state: 'sought' }
    const fix = await getPosition()
    const found =
      fix.success && !offline.value
        ? await within(addressPatience, addressOf(fix.data), undefined)
        : undefined
    refreshedAt = now()
    // Chosen on the map in the meantime.
    if (site.value.state !== 'sought') return
    if (!fix.success) {
      const isOld = !!before.time && compareNow(before.time) > fresh
      site.value = { ...before, state: isOld ? 'outdated' : undefined }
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
    if (now() - refreshedAt > fresh) void refresh(false)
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
  const locating = computed(() => site.value.state === 'sought')
  return { site, locating, refresh }
}
