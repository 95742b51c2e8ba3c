import { toolServer } from '@/common/into/api'
import { asToolUser } from '@/common/into/userInfo'
import { done } from '@/common/result'

/** What the server counts, in the order in which it lists it. */
const names = [
  ...['total', 'store', 'test', 'worn', 'climbing', 'insulating', 'supplier', 'scrapped'],
  ...['testRate', 'patrolRate', 'due', 'late', 'abnormal'],
] as const
/** The rates are shown as they come. */
export type ToolFigures = Record<(typeof names)[number], number | string>

export async function getToolFigures() {
  const reply = await asToolUser(userId =>
    toolServer.get<{ ALLCOUNT?: number | string }[] | undefined>(`/into/api/home/app/statistics/${userId}`),
  )
  if (!reply.success) return reply
  const figures = names.map((name, at) => [name, reply.data?.[at]?.ALLCOUNT || 0])
  return done(Object.fromEntries(figures) as ToolFigures)
}
