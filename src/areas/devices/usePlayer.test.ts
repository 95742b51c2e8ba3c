import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import type { PageHandle } from '@/platform/pages'
import type { VideoParams } from './video'

const server = vi.hoisted(() => ({
  filedBefore: false,
  uploads: [] as boolean[],
  uploaded: 0,
  seen: 0,
  inspections: [] as object[],
}))
vi.mock('@/platform/pages', () => ({ onShow: () => undefined }))
vi.mock('@/platform/ui', () => ({ toast: () => undefined }))
vi.mock('@/platform/files', () => ({ saveFile: async () => 'frame.jpg' }))
vi.mock('@/common/session', () => ({ personInfo: () => ({ id: 'me', name: '我' }) }))
vi.mock('@/common/deviceHttpService', () => ({
  askDeviceServer: async (_: boolean, path: string) => {
    if (path === '/cap/viewRecord/add') server.seen++
    return { success: true, data: { result: { deviceId: 'x' } } }
  },
}))
vi.mock('@/common/util/uploads', () => ({
  uploadFrame: async () =>
    server.uploads.shift() === false
      ? { success: false }
      : { success: true, data: [{ fileId: `f${++server.uploaded}` }] },
}))
vi.mock('@/common/httpServiceZQ', async original => ({
  ...(await original<object>()),
  get: async () => ({ success: true, data: { items: server.filedBefore ? [{ plan: { id: 'p' } }] : [] } }),
  post: async (_: string, record: object) => (server.inspections.push(record), { success: true }),
}))
const { usePlayer } = await import('./usePlayer')

const close = vi.fn()
const every = (ms: number, work: () => void) => {
  const timer = setInterval(work, ms)
  return () => clearInterval(timer)
}
const watch = (more: Partial<VideoParams> = {}) =>
  usePlayer({ every, close, shown: true } as unknown as PageHandle, {
    uuid: 'x',
    planId: 'p',
    username: '我',
    address: '',
    limit: false,
    uploadImg: true,
    ...more,
  })
const playing = { content: 1, image: 'data:image/jpeg;base64,AAAA' }
const minutes = (count: number) => vi.advanceTimersByTimeAsync(count * 60_000 + 100)

beforeEach(() => {
  vi.useFakeTimers()
  close.mockClear()
  Object.assign(server, { filedBefore: false, uploads: [], uploaded: 0, seen: 0, inspections: [] })
})
afterEach(() => vi.useRealTimers())

it('files one inspection after three minutes of a moving picture', async () => {
  const player = watch()
  player.hear(playing)
  await minutes(2)
  player.hear({})
  await minutes(5)
  expect(server).toMatchObject({ seen: 2, inspections: [] })
  player.hear(playing)
  await minutes(3)
  expect(server.seen).toBe(5)
  expect(server.inspections).toMatchObject([
    { type: 'BY_VIDEO', planId: 'p', attachmentIds: ['f1', 'f2', 'f3'], inspectors: [{ personId: 'me' }] },
  ])
})

it('sends pictures that did not arrive once more', async () => {
  server.uploads = [true, false]
  watch().hear(playing)
  await minutes(4)
  expect(server.inspections).toMatchObject([{ attachmentIds: ['f1', 'f2', 'f3'] }])
})

it.each<[string, Partial<VideoParams>, boolean]>([
  ['there is one of today', {}, true],
  ['a supervisor watches', { uploadImg: false }, false],
  ['it is for two minutes only', { limit: true }, false],
])('files nothing when %s', async (_, params, filedBefore) => {
  server.filedBefore = filedBefore
  watch(params).hear(playing)
  await minutes(1)
  expect(close).not.toHaveBeenCalled()
  await minutes(4)
  expect(server.inspections).toEqual([])
  expect(close.mock.calls.length > 0).toBe(!!params.limit)
})
