import { same } from '@/common/code'
import type { Violation, Violator } from '@/common/findings'
import { actionSheet, ask } from '@/platform/ui'

// A fault costs each person its points and its fine once, however many people have seen it.

/** Of a violation that is filed the server tells the clause by its text; what goes out names its id. */
export type Fault = Pick<Violation, 'regulationId' | 'description'> & { violators?: Violator[] }

const isSameClause = (a: Fault, b: Fault) =>
  a.regulationId && b.regulationId
    ? same(a.regulationId, b.regulationId)
    : !!a.description && a.description === b.description

/** Those who are there already under the same clause. */
export const violatorsIn = (filed: Fault[], fault: Fault): Violator[] =>
  (fault.violators ?? []).filter(({ personId }) =>
    filed.some(
      each => isSameClause(each, fault) && each.violators?.some(known => same(known.personId, personId)),
    ),
  )

/** The violation without them; none where nobody else is left. */
export function withoutFiled<V extends Violation>(violation: V, filed: Fault[]): V[] {
  const there = violatorsIn(filed, violation)
  if (!there.length) return [violation]
  const violators = violation.violators.filter(each => !there.includes(each))
  return violators.length ? [{ ...violation, violators }] : []
}

/** Somebody else may have recorded the same, and its writer chooses. Nothing where he left that open. */
export async function chosenOf(
  violation: Violation,
  filed: Fault[],
  visit: string,
): Promise<Violation[] | undefined> {
  const there = violatorsIn(filed, violation)
  if (!there.length) return [violation]
  const names = there.map(({ personName }) => personName).join('、')
  const title = `违章人及违章表现重复，${visit}中已有：${names}，${violation.description}`
  const chosen = await actionSheet(['仍然提交我填写的', '删除我填写的'], title)
  if (chosen === undefined) return undefined
  return chosen === 0 ? [violation] : withoutFiled(violation, filed)
}

/** What its writer has corrected since is still read here. */
export const tellFiled = ({ remark }: Violation): Promise<boolean> =>
  ask({
    content: '该违章此前已提交，不能在此修改，修改的内容没有提交',
    about: remark,
    showCancel: false,
    confirmText: '知道了',
  })
