import { ref, shallowRef } from 'vue'
import { devicesOf, getSmartDeviceList, type PersonDevices } from '@/areas/devices/wearables'
import type { CodeLike } from '@/common/code'
import type { Options } from '@/common/httpServiceZQ'
import { dealZqTime, formatDate } from '@/common/public/dates'
import { readable } from '@/common/result'
import { getNetStateIsOffline_sync } from '@/common/locationSaveHelper/network'
import { today } from '@/platform/clock'
import { onShow, usePage } from '@/platform/pages'
import { busy } from '@/platform/ui'
import { keptCards, loadDailyCards, type DailyCard } from './dailyCards'

/** The person's work of today and tomorrow: what the phone keeps at once, then what the server knows. */
export function useDailyCards() {
  const page = usePage()
  const cards = shallowRef(keptCards())
  const phase = ref<'loading' | 'ready' | 'failed'>('loading')
  const found = shallowRef<PersonDevices[]>([])
  let asked = 0
  /** They come from a server of their own: the cards don't wait for it. */
  async function findDevices(directors: CodeLike[]): Promise<void> {
    const reply = await getSmartDeviceList(directors, { quiet: true })
    if (reply.success) found.value = reply.data
  }
  /** What fails below another page would look like a failure of what is done there. */
  async function refresh(mask = false, options: Options = { quiet: !page.shown }): Promise<void> {
    const own = ++asked
    const ask = () => readable(() => loadDailyCards(options))
    if (phase.value === 'failed') phase.value = 'loading'
    // After a night they would pass for today's until somebody answers.
    if (cards.value.some(({ period = '' }) => period < dealZqTime(formatDate(today()))))
      cards.value = keptCards()
    const reply = await (mask ? busy('加载中', ask) : ask())
    if (own !== asked) return
    phase.value = reply.success ? 'ready' : 'failed'
    if (!reply.success) return
    cards.value = reply.data
    if (!getNetStateIsOffline_sync())
      void findDevices(reply.data.filter(card => card.dayIndex === 0).map(card => card.directorId))
  }
  /** What was paused or ended since would go on offering its former step. */
  function catchUp() {
    if (page.shown && phase.value === 'failed') void refresh(false, { quiet: true })
  }
  onShow(catchUp)
  page.every(60_000, catchUp)
  return { cards, phase, refresh, devicesOf: (card: DailyCard) => devicesOf(found.value, card.directorId) }
}
