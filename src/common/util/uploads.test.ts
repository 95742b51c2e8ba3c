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
const steps: string[] = []
vi.mock('@/platform/ui', () => ({
  toast: () => undefined,
  tellStep: (text?: string) => void (text && steps.push(text)),
}))

const answer = (body: unknown, status = 200): HttpAnswer => ({ answered: true, status, headers: {}, body })
const noAnswer: NoAnswer = { answered: false, timedOut: true }
const cut: NoAnswer = { answered: false, timedOut: false }
const taken = (fileId: string) => answer([{ fileId }])
const trouble = answer({ code: 500, msg: '系统繁忙' })
const photo = (filePath: string, more: Partial<MediaItem> = {}): MediaItem => ({ type: 0, filePath, ...more })

beforeEach(() => {
  sent.length = steps.length = 0
})

it('uploads nothing twice when a photo in the middle failed', async () => {
  const items = [photo('a'), photo('stored', { fileId: 's' }), photo('b')]
  replies = [answer([{ fileId: '1' }]), noAnswer, answer([{ fileId: '2' }])]
  expect(await uploadNew(items, 'CHECK_SCENE')).toMatchObject({ success: false, message: '文件上传超时' })
  expect(await uploadNew(items, 'CHECK_SCENE')).toEqual({ success: true, data: ['1', 's', '2'] })
  expect(sent.map(each => each.files[0]!.filePath)).toEqual(['a', 'b', 'b'])
})

it('keeps each photo of a batch as it arrives, and tells which one goes up', async () => {
  const items = [photo('a'), photo('b'), photo('c')]
  const known: number[] = []
  const kept = async () => void known.push(items.filter(item => item.fileId).length)
  replies = [taken('1'), noAnswer]
  expect(await batchUpload(items, { kept, among: items })).toMatchObject({ why: 'unanswered' })
  replies = [taken('2'), taken('3')]
  expect(await batchUpload(items, { kept, among: items })).toEqual({ success: true })
  expect(known).toEqual([1, 2, 3])
  expect(sent.map(({ files }) => files.map(({ filePath }) => filePath).join())).toEqual(['a', 'b', 'b', 'c'])
  expect(steps).toEqual(['照片 1/3', '照片 2/3', '照片 2/3', '照片 3/3'])
})

const tries = () => sent.map(({ files }) => files[0]!.filePath).join('')
const refused = answer({ code: 'BUS/FILE', msg: '文件已损坏' })
it.each<[string, (HttpAnswer | NoAnswer)[], string, object | undefined]>([
  ['goes on after a cut', [taken('1'), cut, taken('2'), cut, taken('3')], 'abbcc', undefined],
  ['does not go on where nothing arrives', [cut, cut], 'aa', { why: 'unanswered' }],
  [
    'tries again what the service was in trouble over',
    [trouble, taken('2'), taken('3'), taken('1')],
    'abca',
    undefined,
  ],
  [
    'blames no photo for a service that is busy now and then',
    [taken('1'), trouble, taken('3'), trouble],
    'abcb',
    { file: { path: 'b' }, isTrouble: true },
  ],
  [
    'names a refused photo after the others',
    [refused, taken('2'), taken('3')],
    'abc',
    { message: expect.stringContaining('文件已损坏') as string, file: { path: 'a' } },
  ],
  ['takes an empty list for a refusal', [answer([]), taken('2'), taken('3')], 'abc', { file: { path: 'a' } }],
])('%s', async (_, given, order, failure) => {
  for (const upload of [
    (items: MediaItem[]) => batchUpload(items, { among: [] }),
    (items: MediaItem[]) => uploadNew(items, 'CHECK_SCENE'),
  ]) {
    sent.length = 0
    replies = [...given]
    const reply = await upload([photo('a'), photo('b'), photo('c')])
    expect(tries()).toBe(order)
    expect(reply).toMatchObject(failure ?? { success: true })
    if (failure && 'file' in failure)
      expect(verdictOn(reply as Failure)).toBe('isTrouble' in failure ? 'failing' : 'refused')
  }
})

it.each([
  ['a service in trouble', trouble, 'failing'],
  ['a page of a proxy', answer('<html>'), 'open'],
  ['what says nothing', answer({}), 'open'],
])('takes %s for no refusal', async (_, reply, verdict) => {
  replies = [reply, reply]
  expect(verdictOn((await uploadNew([photo('a')], 'CHECK_SCENE')) as Failure)).toBe(verdict)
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
  replies = [reply, reply]
  expect(await uploadNew([photo('a')], 'CHECK_SCENE')).toMatchObject({ success: false, message })
})

it('says which of several photos was refused, and of a single one only why', async () => {
  const reasonFor = async (...paths: string[]) => {
    replies = paths.map(path => (path === 'bad' ? refused : taken(path)))
    const reply = await uploadNew(
      paths.map(path => photo(path)),
      'CHECK_SCENE',
    )
    return !reply.success && reply.message
  }
  expect(await reasonFor('a', 'bad', 'c')).toBe('照片 2/3 无法上传：文件已损坏')
  expect(await reasonFor('bad')).toBe('文件已损坏')
  // Nobody has refused one: the network is slow.
  replies = [noAnswer]
  const stored: MediaItem = { type: 0, fileId: 's' }
  expect(await uploadNew([stored, photo('a'), photo('b')], 'CHECK_SCENE')).toMatchObject({
    message: '文件上传超时',
  })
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
