/*
 * Holds the days passed in the page query and loads the steps of a day when it is first shown.
 * Showing, adding and retrying lead to load, which merges the reply into the day's list, while
 * removing filters that list. Both write through set, so a day's ids and level follow its list.
 */
import { computed, reactive, ref } from 'vue'
import { getProcedures, type RiskProcedure } from '@/common/businessServiceZQ/procedures'
import { same } from '@/common/code'
import { useLeaveQuestion } from '@/composables/useLeaveQuestion'
import { onLoad, queryJson, type PageHandle } from '@/platform/pages'
import { busy } from '@/platform/ui'
import type { DailyRisk } from '../form/record'
import { withProcedures } from './record'

/** The days of a plan, and the steps of those that were looked at. */
export function useProcedureDays(page: PageHandle) {
  const days = ref(queryJson<DailyRisk[]>(page.query.paramet) ?? [])
  const shown = ref(Number(page.query.index) || 0)
  const lists = reactive<Record<number, RiskProcedure[]>>({})
  /** Steps that belong to a day but could not be fetched. */
  const missing = reactive<Record<number, string[]>>({})
  let isChanged = false

  function set(at: number, procedures: RiskProcedure[]) {
    lists[at] = procedures
    days.value[at] = withProcedures(days.value[at]!, procedures)
  }

  async function load(ids: string[] = []): Promise<void> {
    // Remembered before the wait: somebody may turn to another day meanwhile, and the reply still
    // belongs to this one.
    const at = shown.value
    // Ids that failed before are asked for along with the new ones, each once: with b missing,
    // adding b and c asks for b and c.
    const wanted = [...new Set([...(missing[at] ?? []), ...ids])]
    const reply = await busy('加载中...', () => getProcedures(wanted))
    // The list stays as it was, and all the wanted ids are kept for the next attempt.
    if (!reply.success) return void (missing[at] = wanted)
    delete missing[at]
    const known = lists[at] ?? []
    set(at, [...known, ...reply.data.filter(step => !known.some(({ id }) => same(id, step.id)))])
  }

  function show(at: number): unknown {
    shown.value = at
    // Stored ids count only until the day has a list. Even an empty list stops them from being
    // loaded again, so removed steps don't return.
    const ids = (!lists[at] && days.value[at]?.proceduresIds) || []
    return (ids.length || missing[at]) && load(ids)
  }
  onLoad(() => show(shown.value))

  async function add(): Promise<void> {
    const ids = await page.open<string[]>('pages/quorlin/daily/dailyAddSelRiskProcess', {
      proceduresIds: days.value[shown.value]?.proceduresIds,
      speciality: page.query.speciality,
    })
    const fresh = ids?.filter(id => !lists[shown.value]?.some(step => same(step.id, id)))
    if (!fresh?.length) return
    isChanged = true
    await load(fresh)
  }
  // Steps are compared by identity, so this needs the very object that procedures handed out.
  function remove(procedure: RiskProcedure) {
    isChanged = true
    set(
      shown.value,
      lists[shown.value]!.filter(step => step !== procedure),
    )
  }

  useLeaveQuestion(() => isChanged, { content: '风险工序还没有确定，确定离开吗？', stay: '继续选择' })

  return {
    days,
    shown,
    show,
    add,
    remove,
    procedures: computed(() => lists[shown.value] ?? []),
    // A loaded list, even an empty one, goes before the stored ids, which stand in for days not
    // opened yet.
    countOf: (at: number) => lists[at]?.length ?? days.value[at]?.proceduresIds?.length ?? 0,
    missing,
    retry: () => load(),
  }
}
