/*
 * Runs sendCompletion against an in-memory server that notes the posted paths and files the papers
 * it receives. Each test sets `server.answer` to succeed, refuse or lose the answer, sends the
 * same `form` and `stored` again, and checks what the later try does. `beforeEach` rebuilds the
 * form, the stored state and the server's lists, so no test sees papers filed by another.
 */
import { beforeEach, expect, it, vi } from 'vitest'
import { mediaTypes, type MediaItem } from '@/common/media'
import { done, failed, type Result } from '@/common/result'
import type { Person } from '../person'
import { newCredential, newExam, newInsurance, projectOf, storedBlock, type Completion } from './record'
import type { Stored } from './send'

/**
 * Hoisted because the vi.mock factories use it, and they are moved above the ordinary code of the
 * module.
 */
const server = vi.hoisted(() => ({
  sent: [] as string[],
  answer: (_path: string): unknown => undefined,
  exams: [] as object[],
  insurances: [] as object[],
  credentials: [] as object[],
  isDown: false,
  chosen: undefined as number | undefined,
}))
type Body = Partial<Pick<typeof server, 'insurances' | 'credentials'> & { takeDate: string }>
vi.mock('@/common/httpServiceZQ', () => ({
  withQuery: (path: string) => path,
  post: async (path: string, body: Body) => {
    server.sent.push(path.split('/').slice(-2).join('/'))
    const reply = server.answer(path) as Result<unknown>
    // A lost answer still files the body, a refusal does not. The sender can tell the two apart
    // only by reading the lists.
    if (reply.success || reply.why === 'unanswered') {
      // Servers can add a time to a day.
      if (path.includes('person_exams')) server.exams.push({ ...body, takeDate: `${body.takeDate} 00:00:00` })
      server.insurances.push(...(body.insurances ?? []))
      server.credentials.push(...(body.credentials ?? []))
    }
    return reply
  },
  // The last path segment picks the list; a path that ends in none of the server's keys gets an
  // empty object.
  get: async (path: string) =>
    server.isDown ? failed('unanswered', '') : done(server[path.split('/').at(-1) as 'exams'] ?? {}),
}))
vi.mock('@/common/util/uploads', () => ({
  uploadNew: async (items: MediaItem[]) => {
    // The id is written onto the photo itself, so a later try still carries it and can be matched
    // with a filed paper.
    for (const item of items) item.fileId ??= `file of ${item.filePath}`
    return done(items.map(item => item.fileId))
  },
}))
vi.mock('@/platform/ui', async load => ({
  ...(await load<object>()),
  actionSheet: async () => server.chosen,
}))
vi.mock('../headPhoto', () => ({ uploadHead: async () => done('head') }))
const { sendCompletion } = await import('./send')

const person: Person = { id: 'P1', discriminator: 'OUT_PERSON', specialities: ['03'], photoId: 'old' }
const photo = (filePath: string): MediaItem => ({ filePath, type: mediaTypes.photo })
let form: Completion
let stored: Stored
beforeEach(() => {
  Object.assign(server, {
    sent: [],
    chosen: undefined,
    exams: [],
    insurances: [],
    credentials: [],
    answer: () => done(),
  })
  // The changed politicalStatus and the filled exam make two tasks due. When only the exam is
  // refused, the result is therefore a list of names and not the refusal itself.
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
  expect(await sendCompletion(form, stored)).toEqual(done([]))
  server.sent = []
  // Undefined rather than an empty list: the first try found the exam on the server and took it
  // off the form, so nothing is left to send or to doubt.
  expect(await sendCompletion(form, stored)).toEqual(done(undefined))
  expect(server.sent).toEqual([])
})

const papers = {
  exams: {
    write: () => undefined,
    correct: () => (form.exam.score = '95'),
    tells: { score: 95 },
  },
  insurances: {
    write: () =>
      Object.assign(form.insurance, {
        name: '安澜财险',
        code: 'B1',
        validityDate: '2027-12-01',
        amount: '50',
        photos: [photo('policy')],
      }),
    correct: () => (form.insurance.amount = '80'),
    tells: { amount: 80 },
  },
  credentials: {
    write: () => form.credentials.push({ ...newCredential(), code: 'Z1', photos: [photo('card')] }),
    correct: () => (form.credentials[0]!.code = 'Z2'),
    tells: { code: 'Z2' },
  },
}
it.each(Object.entries(papers))(
  'what was corrected after it had arrived without an answer is left to the user: %s',
  async (list, { write, correct, tells }) => {
    // Read after beforeEach has replaced the arrays. Posting pushes into this same array, so it
    // shows the later filing too.
    const filed = server[list as 'exams']
    write()
    // The paper is filed, but neither the answer nor the lists can be read, so the doubt outlasts
    // this call.
    Object.assign(server, { isDown: true, answer: () => failed('unanswered', '') })
    await sendCompletion(form, stored)
    Object.assign(server, { isDown: false, answer: () => done() })
    correct()
    expect(await sendCompletion(form, stored)).toMatchObject({ success: false })
    expect(filed).toHaveLength(1)
    // 0 is the first choice, which files the corrected paper beside the former one. With undefined
    // the sheet was left open and nothing was sent.
    server.chosen = 0
    expect(await sendCompletion(form, stored)).toEqual(done([]))
    expect(filed).toMatchObject([{}, tells])
    expect(await sendCompletion(form, stored)).toEqual(done(undefined))
  },
)
