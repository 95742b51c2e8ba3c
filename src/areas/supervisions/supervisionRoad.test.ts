/*
 * Checks how a change of a filed supervision is merged with what others have written since. The
 * server is a mock that returns `known`, and the owner's answer to a question is `chosen`; tests
 * set both, so their order matters.
 */
import { expect, it, vi } from 'vitest'
import { done } from '@/common/result'
import type { Entry } from '@/common/locationSaveHelper/queue'

/**
 * Against `former`, a colleague has reworded the requirement, removed photo 2 and added photo 3.
 */
let known: object | undefined = {
  leaderRequire: '同事改过的要求',
  other: '',
  planId: 'P',
  attachmentIds: ['1', '3'],
}
vi.mock('@/common/httpServiceZQ', () => ({ get: async () => done(known) }))
let chosen: number | undefined
const actionSheet = vi.fn(async (_: string[], __: string) => chosen)
vi.mock('@/platform/ui', () => ({ actionSheet }))
/**
 * Imported only here, because the mock of the action sheet uses a constant that must be set before
 * the module is loaded.
 */
const { chosenIn, supervisionRoad } = await import('./supervisionRoad')

const photos = (...ids: string[]) => ids.map(fileId => ({ fileId, type: 1 }))
const former = { id: 'R', leaderRequire: '原来的要求', other: '', supervisionType: '02', planId: 'P' }
const entry = {
  ...former,
  other: '补充说明',
  wasFiled: true,
  former: { ...former, imageList: photos('1', '2') },
  // The second was there before, and a colleague has taken it away. The fourth is new.
  imageList: photos('1', '2', '4'),
  violationList: [],
  queueId: '1',
  info: {},
} as unknown as Entry<'supervision'>

it('writes on a filed supervision only what was changed here', async () => {
  const request = await supervisionRoad.prepare(entry, async () => undefined)
  // The requirement wasn't touched here, so the colleague's stays. Photo 1 is kept on both sides,
  // 3 is his, 4 is new here, and 2 stays away.
  const body = { id: 'R', leaderRequire: '同事改过的要求', other: '补充说明', attachmentId: ['1', '3', '4'] }
  expect(request).toMatchObject({ success: true, data: { body } })
})

/**
 * Gives the requirement that would be sent, or the reason why nothing is.
 */
const prepare = async (more: object) => {
  const request = await supervisionRoad.prepare({ ...entry, ...more }, async () => undefined)
  return request.success ? request.data.body.leaderRequire : request.why
}
it.each([
  [0, '同事改过的要求'],
  [1, '我的要求'],
])('asks the owner about what somebody else has changed too, and sends choice %s', async (choice, sent) => {
  const own = { leaderRequire: '我的要求' }
  expect(await prepare(own)).toBe('unsent')
  // An undefined choice stands for a sheet that was closed without an answer.
  chosen = undefined
  expect(await chosenIn({ ...entry, ...own })).toBeUndefined()
  chosen = choice
  const settled = await chosenIn({ ...entry, ...own })
  expect(actionSheet).toHaveBeenLastCalledWith(
    ['用现在的：同事改过的要求', '用我填写的：我的要求'],
    '上次填写后，领导要求已有变更，请选择',
  )
  // With the settled members laid over it, the same entry is no longer disputed.
  expect(await prepare({ ...own, ...settled })).toBe(sent)
})

it("takes what went out without an answer for nobody else's", async () => {
  // The server holds just what this earlier request carried, so the difference from `former` is
  // the owner's own doing and no question arises.
  const sent = { what: { path: '', body: { leaderRequire: '同事改过的要求' } }, trail: {} }
  expect(await prepare({ leaderRequire: '我的要求', sent })).toBe('我的要求')
})

it('leaves it to the server to say that a filed supervision is gone', async () => {
  // This isn't set back, so a test that needs the filed record has to come before this one.
  known = undefined
  const request = await supervisionRoad.prepare(entry, async () => undefined)
  expect(request).toMatchObject({ success: true, data: { body: { id: 'R', other: '补充说明' } } })
})
