/*
 * Tests what is sent, refused or asked when a colleague has reported the same store in between.
 * The mocked server answers from `open` and `patrol`, which the tests change to play the
 * colleague's part. Nothing here resets `patrol` or the calls counted by `post` and `ask`, so the
 * order of the tests matters.
 */
import { expect, it, vi } from 'vitest'
import { done } from '@/common/result'

/**
 * Each tool list gets this answer, whatever path or status is asked for. It is read at the time of
 * the call, so a new value counts from the next request on.
 */
let open: { id: string; applianceId: string }[]
const post = vi.fn(async (_path: string, _rows: unknown) => done({ success: 1 }))
vi.mock('@/common/into/api', () => ({ toolServer: { get: async () => done(open), post } }))
const ask = vi.fn(async (_question: object) => false)
vi.mock('@/platform/ui', () => ({ ask }))
vi.mock('@/common/session', () => ({ personInfo: () => ({ name: '周明远' }) }))
/**
 * The name is that of the session, so this patrol passes for the user's own until a test changes
 * it.
 */
const patrol = { inspectNum: 'XJ1', inspectBy: '周明远', inspectDate: 1 }
vi.mock('@/composables/getRows', () => ({ getStoreRows: async () => done({ rows: [patrol] }) }))
vi.mock('@/common/into/userInfo', () => ({
  asToolUser: (ask: (userId: string) => unknown) => ask('G-1'),
  getToolServerUser: async () => done({}),
}))
/**
 * Vitest lifts `vi.mock` above the constants. A static import would run the factories before
 * `post` and `ask` exist.
 */
const { reportable, reporting, startOf } = await import('./storePatrol')

it('what a colleague has found bad is not overwritten by whoever reports the same store after him', async () => {
  open = [{ id: 'X1', applianceId: 'helmet' }]
  const tools = open.map(tool => ({ tool, finding: { status: 0 as const, reason: '' } }))
  const fit = { head: { stationId: '5001' }, again: false, tools }
  const report = () => reporting.send(fit, async () => undefined)
  expect(await report()).toMatchObject({ success: true })
  // Nothing is open any more and the report has no `reported`, so `send` refuses before it posts.
  open = []
  expect(await report()).toMatchObject({ success: false, why: 'refused' })
  expect(post).toHaveBeenCalledTimes(1)
})

it('who reports a store once more leaves out what a colleague has found bad meanwhile', async () => {
  const tools = ['helmet', 'boots', 'gloves'].map(applianceId => ({
    tool: { id: `X${applianceId}`, applianceId },
    finding: { status: 0 as const, reason: '' },
  }))
  // The server has boots and gloves as bad. Only the boots are in `reported`, so the gloves count
  // as a colleague's finding and are left out, while the helmet isn't listed and goes along.
  open = tools.slice(1).map(({ tool }) => tool)
  // The boots were his own finding, which he takes back.
  const corrected = { head: { stationId: '5001' }, again: false, reported: ['boots'], tools }
  await reporting.send(corrected, async () => undefined)
  const rows = post.mock.lastCall![1] as { applianceId: string }[]
  expect(rows.map(({ applianceId }) => applianceId)).toEqual(['helmet', 'boots'])
})

it('a tool that was bad stays so until somebody has looked at it, also where the list tells no result', () => {
  const gloves = { id: 'X1', inspectResultList: [{ text: '外观破损' }] }
  // Without a `status` the tool's own state 2 makes it bad, and the first offered result becomes
  // the reason.
  expect(startOf({ ...gloves, applianceStatus: '2' })).toEqual({ status: 1, reason: '外观破损' })
  expect(startOf({ ...gloves, applianceStatus: 2, status: 0 })).toMatchObject({ status: 0 })
})

it('whoever calls a tool fit that a colleague has found bad since is asked once, and told which', async () => {
  open = ['gloves', 'boots'].map(applianceId => ({ id: `X${applianceId}`, applianceId }))
  const tools = [...open, { id: 'Xhelmet', applianceId: 'helmet' }].map(tool => ({
    tool: { ...tool, categoryName: tool.applianceId },
    finding: { status: tool.applianceId === 'gloves' ? (0 as const) : (1 as const), reason: '' },
  }))
  const report = { head: { stationId: '5001', inspectNum: 'XJ1' }, again: true, tools }
  const findings = { found: { gloves: tools[0]!.finding }, bad: [], since: '1' }
  const build = (isTried = false) => reportable(report, findings, isTried)
  // The helmet is fit by now, and nobody has looked at it here.
  expect(await build()).toEqual({ success: true, data: { ...report, tools: tools.slice(0, 2) } })
  // The date differs from `since`, but the page has sent before and the patrol has the user's
  // name: no question is asked, and `since` stays '1'.
  patrol.inspectDate = 2
  expect(await build(true)).toMatchObject({ success: true })
  patrol.inspectBy = '陈立'
  expect(await build(true)).toMatchObject({ success: false, why: 'unsent' })
  // Only the gloves are asked about, as the boots are still reported as bad.
  expect(ask.mock.lastCall![0]).toMatchObject({ about: 'gloves gloves' })
  ask.mockResolvedValue(true)
  expect(await build()).toMatchObject({ success: true })
  // The yes has moved `since` to '2', so this run doesn't ask again. The two questions are the one
  // refused and the one agreed to.
  expect(await build()).toMatchObject({ success: true })
  expect(ask).toHaveBeenCalledTimes(2)
})
