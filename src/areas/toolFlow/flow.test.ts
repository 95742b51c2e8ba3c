/*
 * Checks how `nodeSince` weighs the three lists of a periodic test. Each case puts its replies
 * into the shared `lists`, from which the mocked `getStoreRows` answers.
 */
import { expect, it, vi } from 'vitest'
import { done, failed, type Result } from '@/common/result'

const lists: Record<string, Result<unknown>> = {}
vi.mock('@/common/into/api', () => ({}))
vi.mock('@/common/session', () => ({}))
vi.mock('@/common/into/userInfo', () => ({ getToolServerUser: async () => done({}) }))
vi.mock('@/composables/getRows', () => ({
  getStoreRows: async (path: string) => lists[/list\/(\d)/.exec(path)![1]!],
}))
const { nodeSince } = await import('./flow')

const refused = failed('refused', '无权限')
const has = (...nodes: string[]) => done({ rows: nodes.map(workNode => ({ expOrder: 'SJ1', workNode })) })

// In the second case the order still stands at 班组出库, so the refusal is ignored; in the third no
// list shows it, so the refusal comes back.
it.each([
  [has('班组入库'), refused, has(), done(['班组入库'])],
  [has('班组出库'), refused, has(), done([])],
  [has(), refused, has(), refused],
  [refused, refused, has('班组入库'), done(['完结'])],
])('where an order has gone to is told by any list that shows it', async (todo, centre, finished, said) => {
  Object.assign(lists, { 1: todo, 2: centre, 3: finished })
  expect(await nodeSince('period', { expOrder: 'SJ1', workNode: '班组出库' })).toEqual(said)
})
