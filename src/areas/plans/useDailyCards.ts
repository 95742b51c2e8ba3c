import { ref, shallowRef } from 'vue'
import { useDirectorDevices } from '@/areas/devices/useDirectorDevices'
import { getNetStateIsOffline_sync } from '@/common/locationSaveHelper/network'
import { busy } from '@/platform/ui'
import { keptCards, loadDailyCards } from './dailyCards'

/** The person's work of today and tomorrow: what the phone keeps at once, then what the server knows. */
export function useDailyCards() {
  const cards = shallowRef(keptCards())
  const phase = ref<'loading' | 'ready' | 'failed'>('loading')
  const devices = useDirectorDevices()
  let asked = 0
  async function refresh(mask = false): Promise<void> {
    const own = ++asked
    if (phase.value === 'failed') phase.value = 'loading'
    const reply = await (mask ? busy('加载中', loadDailyCards) : loadDailyCards())
    if (own !== asked) return
    phase.value = reply.success ? 'ready' : 'failed'
    if (!reply.success) return
    cards.value = reply.data
    if (!getNetStateIsOffline_sync()) void devices.find(reply.data.filter(card => card.dayIndex === 0))
  }
  return { cards, phase, refresh, devices }
}
