import { ref, shallowRef } from 'vue'
import { busy } from '@/platform/ui'
import { keptCards, loadDailyCards, withDevices } from './dailyCards'

/** The person's work of today and tomorrow: what the phone keeps at once, then what the server knows. */
export function useDailyCards() {
  const cards = shallowRef(keptCards())
  const phase = ref<'loading' | 'ready' | 'failed'>('loading')
  let asked = 0
  async function refresh(mask = false): Promise<void> {
    const own = ++asked
    if (phase.value === 'failed') phase.value = 'loading'
    const reply = await (mask ? busy('加载中', loadDailyCards) : loadDailyCards())
    if (own !== asked) return
    phase.value = reply.success ? 'ready' : 'failed'
    if (!reply.success) return
    cards.value = reply.data
    const enriched = await withDevices(reply.data)
    if (cards.value === reply.data) cards.value = enriched
  }
  return { cards, phase, refresh }
}
