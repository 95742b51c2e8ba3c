import type { PageHandle } from '@/platform/pages'
import { actionSheet } from '@/platform/ui'

export const needKinds = [
  { value: '1', name: '新品试验单' },
  { value: '0', name: '备品试验单' },
]

/** Asks for the kind of an order and leads to its form. Says whether one was made. */
export async function createNeed(page: PageHandle, { orgId = '', orgPath = '' } = {}): Promise<boolean> {
  const chosen = needKinds[(await actionSheet(needKinds.map(({ name }) => name))) ?? -1]
  if (!chosen) return false
  const form = 'pages/into/wmq/spareRequirements/create/create'
  return !!(await page.open(form, { type: chosen.value, orgPath, orgId }))
}
