import { codeText, type Code } from '@/common/code'
import { wmqRequest } from '@/common/into/wmqApi'
import type { Result } from '@/common/result'

/** A class of tools with the kinds that belong to it. */
export interface Category {
  id: Code
  name?: string
  categoryGwcodeName?: string
  subList?: Category[]
}
export const getCategoryTree = (): Promise<Result<Category[] | undefined>> =>
  wmqRequest.get('/wmq/api/applianceCategory/allTree')

export const categoryOf = (list: Category[] | undefined, id?: string): Category | undefined =>
  list?.find(each => codeText(each.id) === id)

/** The kinds that a choice of class and kind leaves; nothing when all are meant. */
export function kindsOf(tree: Category[], category1?: string, category2?: string): string | undefined {
  if (category2) return category2
  const kinds = categoryOf(tree, category1)?.subList ?? []
  return kinds.map(({ id }) => codeText(id)).join() || category1 || undefined
}
