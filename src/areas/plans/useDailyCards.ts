import { shallowRef } from 'vue'
import { busy } from '@/platform/ui'
import { keptCards, loadDailyCards, withDevices } from './dailyCards'

/** The person's work of today and tomorrow: what the phone keeps at once, then what the server knows. */
export function useDailyCards() {
  const cards = shallowRef(keptCards())
  let asked = 0
  async function refresh(mask = false): Promise<void> {
    const own = ++asked
    const reply = await (mask ? busy('加载中', loadDailyCards) : loadDailyCards())
    if (!reply.success || own !== asked) return
    cards.value = reply.data
    const enriched = await withDevices(reply.data)
    if (cards.value === reply.data) cards.value = enriched
  }
  return { cards, refresh }
}
