import type { MenuItem } from '@/common/businessServiceZQ/menu'
import type { PickedPlace } from '@/common/util/positions'

/** App-wide events: who raises them, and who listens. */
export interface AppEvents {
  /** network monitor → home tab, offline page: is there a network? */
  onNetworkStatusChange: boolean
  /** offline upload, plan actions → home tab: plans of the day changed */
  refreshHomeDailyPlans: undefined
  /** offline upload → home tab: inspections changed */
  refreshHomeOnDutys: undefined
  /** leaders' visits recorded or planned, offline upload → home tab, list of the records */
  refreshHomeSupervisions: undefined
  /** leaders' visits were planned, moved or dropped → their lists */
  refreshSupPlansManagePage: undefined
  /** wearable devices bound or freed → home tab */
  updateHomeDailyData: undefined
  /** plan changes → plan lists */
  updateQueryDailyData: undefined
  /** committed or assigned inspection, completed day, decided tasks, refreshed home tab → to-do tab and its badge */
  inspectUpLoad: undefined
  /** a decision, on whatever page → lists of waiting tasks: the one with this id leaves them */
  taskDecided: string
  /** place picker → form that opened it */
  selLocation: PickedPlace
  /** head photo changed → Me tab */
  refreshPhoto: undefined
  /** workbench → home tab: the shortcut entries */
  listenMenuChange: MenuItem[]
  /** to-do tab → home tab: how many tasks wait */
  inspectDB: number
  /** organisation switched or restored → home tab, Me tab */
  updateHomeRole: { msg: string }
  /** the person's rights or team have changed → home tab, workbench */
  roleChanged: undefined
  /** binding pages → Me tab */
  goAddUserDataZQ: undefined
}

declare module '@/platform/pages/types' {
  interface AppTypes {
    events: AppEvents
  }
}

type Listener<E extends keyof AppEvents> = (payload: AppEvents[E]) => void
const listeners = new Map<keyof AppEvents, Set<Listener<never>>>()

export function on<E extends keyof AppEvents>(event: E, listener: Listener<E>): () => void {
  const all = listeners.get(event) ?? new Set()
  listeners.set(event, all.add(listener as Listener<never>))
  return () => void all.delete(listener as Listener<never>)
}

export function emit<E extends keyof AppEvents>(
  event: E,
  ...payload: undefined extends AppEvents[E] ? [] : [AppEvents[E]]
): void {
  for (const listener of [...(listeners.get(event) ?? [])])
    (listener as Listener<E>)(payload[0] as AppEvents[E])
}
