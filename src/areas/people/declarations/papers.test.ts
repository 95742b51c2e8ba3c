/*
 * Checks that scores and reviews survive when colleagues save to the same task. The mocked server
 * keeps one `stored` map, which a post replaces as a whole, so an entry that a save leaves out is
 * lost. Tests steer it through flags: `chooses` answers the question put to the user, `meanwhile`
 * slips a colleague's change in after a save, `isAnswerLost` and `isReadable` break the answer or
 * the reading. They then look at what is stored and how often `ask` was called.
 */
import { beforeEach, expect, it, vi } from 'vitest'
import { done, failed } from '@/common/result'
import {
  resultOf,
  reviewOf,
  type Declared,
  type DeclarationTask,
  type Paper,
  type Review,
  type Variables,
} from './record'

let stored: Variables
let chooses = true
let isAnswerLost = false
let isReadable = true
const nothing = () => undefined
/** What happens right after the first save. */
let meanwhile: () => void = nothing
const drafts = new Map<string, object>()
const ask = vi.fn(async () => chooses)
vi.mock('@/common/httpServiceZQ', () => ({
  withQuery: (path: string) => path,
  get: async (path: string) =>
    isReadable
      ? done(path.includes('/getHi') ? [{ taskId: 'T', variableMap: stored }] : stored)
      : failed('unanswered', ''),
  post: async (_: string, { variableMap }: { variableMap: Variables }) => {
    // Stored before the answer is decided, so a lost answer still means a saved map.
    stored = variableMap
    meanwhile()
    // Cleared after one run, so that a second save, made to repair the first, is left undisturbed.
    meanwhile = nothing
    return isAnswerLost ? failed('unanswered', '') : done()
  },
}))
vi.mock('@/common/util/uploads', () => ({ uploadNew: async () => done([]) }))
vi.mock('@/composables/useDraft', () => ({
  dropDraft: async (name: string) => void drafts.delete(name),
  draftOf: (name: string) => drafts.get(name),
  keepDraft: async (name: string, form: object) => void drafts.set(name, form),
  partOf: (name: string, part: string) => `${name}/${part}`,
}))
vi.mock('@/platform/ui', () => ({ ask }))
const { keepPaper, papersOf, reviewing, savePapers, savingResults } = await import('./variables')
const task = { taskInstanceId: 'T' } as DeclarationTask
const save = (papers: Record<string, Paper>) => savingResults(task, 'T').send(papers, async () => undefined)

const paper = (examScore: string): Paper => ({ mode: '', examScore, photos: [] })
/**
 * Builds variables as the server would hold them, from person ids and scores.
 */
const scored = (scores: Record<string, string>): Variables => ({
  personTctpPermitResult: Object.fromEntries(
    Object.entries(scores).map(([id, score]) => [id, resultOf(paper(score))]),
  ),
})
const scores = () => Object.values(stored.personTctpPermitResult!).map(({ examScore }) => examScore)
beforeEach(() => {
  ask.mockClear()
  drafts.clear()
  isAnswerLost = false
  isReadable = true
  meanwhile = nothing
  stored = scored({ a: '95' })
})

// The server has 95 for a, and the paper with 60 carries no `over`, so the 95 counts as unseen.
// The 91 for b meets no other score and is saved in all three cases.
it.each([
  ['is asked about, and gives way', { quiet: false, chooses: true }, ['60', '91'], 1],
  ['is asked about, and stays', { quiet: false, chooses: false }, ['95', '91'], 1],
  ['stays when nobody can be asked', { quiet: true, chooses: true }, ['95', '91'], 0],
])("a colleague's newer score %s", async (_, { quiet, ...answer }, expected, questions) => {
  chooses = answer.chooses
  const papers = { a: paper('60'), b: paper('91') }
  await (quiet ? savePapers('T', papers) : save(papers))
  expect(scores()).toEqual(expected)
  expect(ask).toHaveBeenCalledTimes(questions)
})

it('nobody is asked about a score that was there when it was written over', async () => {
  // `over` equals what the server holds, so the user knew the 95 when entering 60.
  await save({ a: { ...paper('60'), over: resultOf(paper('95')) } })
  expect([scores(), ask.mock.calls.length]).toEqual([['60'], 0])
})

it('nobody is asked about the own score whose answer got lost', async () => {
  isAnswerLost = true
  await save({ b: paper('91') })
  isAnswerLost = false
  // The 91 on the server is the user's own, although its answer was lost, so 19 replaces it
  // without a question.
  await save({ b: paper('19') })
  expect([scores(), ask.mock.calls.length]).toEqual([['95', '19'], 0])
})

// The user saves 91 for b over a known 50, and a colleague's map then replaces everything. A
// missing b or the known 50 is put right silently; the unknown 40 leads to one question. The
// colleague's c stays.
it.each([
  ['lacks the own score', scored({ a: '95', c: '70' }), { a: '95', c: '70', b: '91' }, 0],
  ['has the former one', scored({ a: '95', b: '50' }), { a: '95', b: '91' }, 0],
  ['has a newer one', scored({ a: '95', b: '40' }), { a: '95', b: '91' }, 1],
])('what a colleague saves in the same moment %s', async (_, theirs, expected, questions) => {
  chooses = true
  meanwhile = () => (stored = theirs)
  await save({ b: { ...paper('91'), over: resultOf(paper('50')) } })
  expect(stored).toEqual(scored(expected))
  expect(ask).toHaveBeenCalledTimes(questions)
})

it('a score that was saved but could not be read back stays on the phone, and is not called failed', async () => {
  await keepPaper('T', 'b', paper('91'))
  // Reading breaks only after the post has stored the score, so the save succeeds but cannot be
  // confirmed. The draft must therefore survive.
  meanwhile = () => (isReadable = false)
  expect(await save({ b: paper('91') })).toMatchObject({ success: true })
  expect(scores()).toEqual(['95', '91'])
  expect(papersOf('T', [{ personId: 'b', title: 'SIGNER' }])).toEqual({ b: paper('91') })
})

const who: Declared = { personId: 'a', title: 'SIGNER' }
const agreed: Review = { agrees: true, opinion: '' }
const refused: Review = { agrees: false, opinion: '证书过期' }
const reviewed = ({ agrees, opinion }: Review): Variables => ({
  signerTctpPermitResult: { a: agrees },
  signerTctpPermitOpinion: { a: opinion },
})
/**
 * The user agrees in these tests; `seen` is the review that the page showed when the decision was
 * made.
 */
const review = (seen?: Review) => reviewing(task).send({ who, seen, ...agreed }, async () => undefined)
// Runs before the tests above as well; those that depend on the choice set it themselves.
beforeEach(() => void (chooses = false))

it.each([
  ['not seen', undefined],
  ['seen with another reason', { ...refused, opinion: '没有培训' }],
])("a colleague's refusal that was %s stands, unless the user wants it otherwise", async (_, seen) => {
  stored = reviewed(refused)
  // The first try is answered with no and keeps the refusal, the second with yes and replaces it,
  // which makes two questions.
  await review(seen)
  expect(reviewOf(stored, who)).toEqual(refused)
  chooses = true
  await review(seen)
  expect(reviewOf(stored, who)).toEqual(agreed)
  expect(ask).toHaveBeenCalledTimes(2)
})

it('nobody is asked about a refusal that the page shows', async () => {
  stored = reviewed(refused)
  await review(refused)
  expect([reviewOf(stored, who), ask.mock.calls.length]).toEqual([agreed, 0])
})

it('two people who are reviewed in the same moment both keep their reviews', async () => {
  // The colleague's map lacks a's review, so it must be written again without dropping b's.
  const theirs = { signerTctpPermitResult: { b: true } }
  meanwhile = () => (stored = theirs)
  await review()
  expect(stored.signerTctpPermitResult).toEqual({ a: true, b: true })
})
