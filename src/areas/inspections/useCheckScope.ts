/*
 * Keeps the index of the chosen scope and hands back its query as a computed value. A tap moves
 * the index on and redraws title and button before the callback runs, so a list that reloads there
 * already reads the new query.
 */
import { computed, ref } from 'vue'
import { glyphs } from '@/common/glyphs'
import { personInfo } from '@/common/session'
import { onTitleButton, usePage } from '@/platform/pages'

/** Whose inspections a list shows: a button of the title bar leads from one to the next. */
export function useCheckScope(changed: () => unknown) {
  const page = usePage()
  const { id: personId, unitId } = personInfo() ?? {}
  const scopes: [title: string, query: Record<string, unknown>][] = [
    ['检查记录', {}],
    ['我的', { personId }],
    ['执行单位', { personUnitId: unitId }],
    ['被执行单位', { unitId }],
  ]
  const chosen = ref(0)
  function show(scope: number) {
    chosen.value = scope
    page.title = scopes[scope]![0]
    page.setButton('scope', { text: scope === 1 ? glyphs.scopeMine : glyphs.scope })
  }
  show(0)
  onTitleButton('scope', () => {
    // After the last scope, (3 + 1) % 4 leads back to 0.
    show((chosen.value + 1) % scopes.length)
    return changed()
  })
  return computed(() => scopes[chosen.value]![1])
}
