import { expect, it, vi } from 'vitest'
import { done } from '@/common/result'
import type { Entry } from '@/common/locationSaveHelper/queue'

let known: object | undefined = {
  leaderRequire: '同事改过的要求',
  other: '',
  planId: 'P',
  attachmentIds: ['1', '3'],
}
vi.mock('@/common/httpServiceZQ', () => ({ get: async () => done(known) }))
const { supervisionRoad } = await import('./supervisionRoad')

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
  const body = { id: 'R', leaderRequire: '同事改过的要求', other: '补充说明', attachmentId: ['1', '3', '4'] }
  expect(request).toMatchObject({ success: true, data: { body } })
})

it('leaves it to the server to say that a filed supervision is gone', async () => {
  known = undefined
  const request = await supervisionRoad.prepare(entry, async () => undefined)
  expect(request).toMatchObject({ success: true, data: { body: { id: 'R', other: '补充说明' } } })
})
