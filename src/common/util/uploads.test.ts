import { beforeEach, expect, it, vi } from 'vitest'
import { verdictOn } from '@/common/locationSaveHelper/queue/verdict'
import type { MediaItem } from '@/common/media'
import type { Failure } from '@/common/result'
import type { HttpAnswer, NoAnswer, UploadFile } from '@/platform/http'
import { batchUpload, uploadNew } from './uploads'

interface Sent {
  url: string
  files: UploadFile[]
  fields?: Record<string, string>
}
const sent: Sent[] = []
let replies: (HttpAnswer | NoAnswer)[] = []
vi.mock('@/platform/http', () => ({
  upload: async (request: Sent) => (sent.push(request), replies.shift()),
}))
vi.mock('@/platform/ui', () => ({ toast: () => undefined }))

const answer = (body: unknown, status = 200): HttpAnswer => ({ answered: true, status, headers: {}, body })
const noAnswer: NoAnswer = { answered: false, timedOut: true }
const photo = (filePath: string, more: Partial<MediaItem> = {}): MediaItem => ({ type: 0, filePath, ...more })

beforeEach(() => {
  sent.length = 0
})

it('uploads nothing twice when a photo in the middle failed', async () => {
  const items = [photo('a'), photo('stored', { fileId: 's' }), photo('b')]
  replies = [answer([{ fileId: '1' }]), noAnswer, answer([{ fileId: '2' }])]
  expect(await uploadNew(items, 'CHECK_SCENE')).toMatchObject({ success: false, message: '文件上传超时' })
  expect(await uploadNew(items, 'CHECK_SCENE')).toEqual({ success: true, data: ['1', 's', '2'] })
  expect(sent.map(each => each.files[0]!.filePath)).toEqual(['a', 'b', 'b'])
})

it('sends the photos of a batch one by one when fewer ids than photos come back, and names the bad one', async () => {
  const items = [photo('a'), photo('bad'), photo('c')]
  replies = [
    answer([{ fileId: '1' }, { fileId: '3' }]),
    ...[['a'], [], ['c']].map(ids => answer(ids.map(fileId => ({ fileId })))),
  ]
  const reply = await batchUpload(items)
  expect(reply).toMatchObject({ success: false, file: { path: 'bad' } })
  expect(verdictOn(reply as Failure)).toBe('refused')
  expect(items.map(item => item.fileId)).toEqual(['a', undefined, 'c'])
})

it.each([
  ['an empty list', answer([]), '文件上传失败,请重新尝试'],
  ['no JSON', answer('<html>', 502), '文件上传失败,请重新尝试'],
  ['the reason of the service', answer({ msg: '文件过大' }, 413), '文件过大'],
  [
    'a refusal that succeeds',
    answer({ success: false, data: [{ fileId: '1' }], msg: '没有人脸' }),
    '没有人脸',
  ],
])('tells that an upload failed: %s', async (_, reply, message) => {
  replies = [reply]
  expect(await uploadNew([photo('a')], 'CHECK_SCENE')).toMatchObject({ success: false, message })
})

it('names time, writer and place for the stamp, and whether the photo was taken now', async () => {
  replies = [answer([{ fileId: '1' }]), answer([{ fileId: '2' }])]
  const stamp = { time: '2026-12-22 08:00', personName: '周明远' }
  await uploadNew(
    [photo('a', { ...stamp, address: 'null' }), photo('b', { type: 3, address: '云溪镇' })],
    'K',
  )
  expect(sent.map(each => each.fields)).toEqual([
    { time: '2026-12-22 08:00', writer: '周明远', address: '无法获取定位信息', status: '1' },
    { time: '', writer: '', address: '云溪镇', status: '0' },
  ])
})
