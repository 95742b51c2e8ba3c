import { reactive } from 'vue'
import type { Plan } from '@/common/records'
import { getSmartDeviceList, type SmartDevice } from './wearables'

/** The wearable devices of those who direct plans, from a server of their own: the plans don't wait for it. */
export function useDirectorDevices() {
  const known = reactive(new Map<string, SmartDevice[]>())
  return {
    async find(plans: Pick<Plan, 'directorId'>[]): Promise<void> {
      const directors = plans.map(plan => plan.directorId ?? '')
      const found = await getSmartDeviceList(directors, { quiet: true })
      for (const id of directors) known.set(id, found.get(id) ?? [])
    },
    of: ({ directorId = '' }: Pick<Plan, 'directorId'>): SmartDevice[] => known.get(directorId) ?? [],
  }
}
