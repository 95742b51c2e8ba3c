import { beforeEach, expect, it, vi } from 'vitest'
import { mediaTypes, type MediaItem } from '@/common/media'
import { done, failed, type Result } from '@/common/result'
import type { Person } from '../person'
import { newExam, newInsurance, projectOf, storedBlock, type Completion } from './record'
import type { Stored } from './send'

const server = vi.hoisted(() => ({
  sent: [] as string[],
  answer: (_path: string): unknown => undefined,
  filed: [] as { attachmentId?: string }[],
}))
vi.mock('@/common/httpServiceZQ', () => ({
  withQuery: (path: string) => path,
  post: async (path: string) => {
    server.sent.push(path.split('/').slice(-2).join('/'))
    return server.answer(path)
  },
  get: async () => done(server.filed),
}))
vi.mock('@/common/util/uploads', () => ({
  uploadNew: async (items: MediaItem[]) => {
    for (const item of items) item.fileId ??= `file of ${item.filePath}`
    return done(items.map(item => item.fileId))
  },
}))
vi.mock('../headPhoto', () => ({ uploadHead: async () => done('head') }))
const { sendCompletion } = await import('./send')

const person: Person = { id: 'P1', discriminator: 'OUT_PERSON', specialities: ['03'], photoId: 'old' }
const photo = (filePath: string): MediaItem => ({ filePath, type: mediaTypes.photo })
let form: Completion
let stored: Stored
beforeEach(() => {
  Object.assign(server, { sent: [], filed: [], answer: () => done() })
  const block = storedBlock(person)
  stored = { person, block, project: projectOf(), credentials: [] }
  form = {
    photos: [],
    block: { ...block, politicalStatus: '01' },
    project: projectOf(),
    credentials: [],
    exam: { name: '准入', takeDate: '2026-12-01', specialities: '03', score: '92', photos: [photo('paper')] },
    insurance: newInsurance(),
  }
})
const answers = (part: string, reply: Result<unknown>) => (path: string) =>
  path.includes(part) ? reply : done()

it('names what was refused and sends only that again', async () => {
  server.answer = answers('person_exams', failed('refused', '考试编号重复'))
  expect(await sendCompletion(form, stored)).toEqual(done(['安全考试']))
  server.answer = () => done()
  server.sent = []
  expect(await sendCompletion(form, stored)).toEqual(done([]))
  expect(server.sent).toEqual(['quv-otp/person_exams'])
  expect(form.exam).toEqual(newExam())
})

it('an exam whose answer got lost is not filed twice', async () => {
  server.answer = answers('person_exams', failed('unanswered', ''))
  server.filed = [{ attachmentId: 'file of paper' }]
  expect(await sendCompletion(form, stored)).toEqual(done([]))
  server.sent = []
  expect(await sendCompletion(form, stored)).toEqual(done(undefined))
  expect(server.sent).toEqual([])
})
