import { same } from '@/common/code'
import type { Sharer, Violation, Violator } from '@/common/findings'
import { actionSheet, type Question } from '@/platform/ui'

// A fault costs each person its points and its fine once, however many people have seen it.

/** Of a violation that is filed the server tells the clause by its text; what goes out names its id. */
export type Fault = Pick<Violation, 'regulationId' | 'description'> & {
  violators?: Violator[]
  /** Who answers for it with them. */
  sharedImplicators?: Sharer[]
}

const isSameClause = (a: Fault, b: Fault) =>
  a.regulationId && b.regulationId
    ? same(a.regulationId, b.regulationId)
    : !!a.description && a.description === b.description

/** Whether somebody is there already under the same clause. */
const isFiled = (filed: Fault[], fault: Fault, as: 'violators' | 'sharedImplicators', id?: string) =>
  filed.some(each => isSameClause(each, fault) && each[as]?.some(({ personId }) => same(personId, id)))

/** Of those at fault, who is. */
export const violatorsIn = (filed: Fault[], fault: Fault): Violator[] =>
  (fault.violators ?? []).filter(({ personId }) => isFiled(filed, fault, 'violators', personId))

/** The violation without those who are there already; none where nobody else is at fault. */
export function withoutFiled<V extends Violation>(violation: V, filed: Fault[]): V[] {
  const there = violatorsIn(filed, violation)
  if (!there.length) return [violation]
  const violators = violation.violators.filter(each => !there.includes(each))
  const share = violation.share?.filter(({ id }) => !isFiled(filed, violation, 'sharedImplicators', id))
  return violators.length ? [{ ...violation, violators, share }] : []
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
export const alreadyFiled = ({ remark }: Violation): Question => ({
  content: '该违章此前已提交，不能在此修改，修改的内容没有提交',
  about: remark,
  showCancel: false,
  confirmText: '知道了',
})
