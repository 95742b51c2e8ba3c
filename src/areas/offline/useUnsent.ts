/*
 * Reads the waiting records at setup, again whenever the page shows and on three refresh events,
 * and splits them by whether they were refused.
 */
import { computed, shallowRef } from 'vue'
import { waitingRecords, type WaitingRecord } from '@/areas/offline/offlineWork'
import { onShow, usePage } from '@/platform/pages'

/** What waits on this phone to be sent, or was refused, as it changes. */
export function useUnsent() {
  const page = usePage()
  // Shallow is enough because count replaces the whole array; a change inside a record would go
  // unnoticed.
  const records = shallowRef<WaitingRecord[]>(waitingRecords())
  const count = () => void (records.value = waitingRecords())
  onShow(count)
  for (const event of ['refreshHomeDailyPlans', 'refreshHomeOnDutys', 'refreshHomeSupervisions'] as const)
    page.on(event, count)
  return {
    waiting: computed(() => records.value.filter(({ refused }) => !refused)),
    refused: computed(() => records.value.filter(({ refused }) => refused)),
    ofPlan: (id: string) => records.value.filter(({ planId }) => planId === id),
  }
}
export type Unsent = ReturnType<typeof useUnsent>
