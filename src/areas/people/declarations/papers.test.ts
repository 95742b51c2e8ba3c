import { beforeEach, expect, it, vi } from 'vitest'
import { done, failed } from '@/common/result'
import { resultOf, type DeclarationTask, type Paper, type Variables } from './record'

let stored: Variables
let chooses = true
let isAnswerLost = false
const drafts = new Map<string, object>()
const ask = vi.fn(async () => chooses)
vi.mock('@/common/httpServiceZQ', () => ({
  withQuery: (path: string) => path,
  get: async () => done(stored),
  post: async (_: string, { variableMap }: { variableMap: Variables }) => {
    stored = variableMap
    return isAnswerLost ? failed('unanswered', '') : done()
  },
}))
vi.mock('@/common/util/uploads', () => ({ uploadNew: async () => done([]) }))
vi.mock('@/composables/useDraft', () => ({
  dropDraft: async () => undefined,
  draftOf: (name: string) => drafts.get(name),
  keepDraft: async (name: string, form: object) => void drafts.set(name, form),
  partOf: (name: string, part: string) => `${name}/${part}`,
}))
vi.mock('@/platform/ui', () => ({ ask }))
const { savePapers, savingResults } = await import('./variables')
const save = (papers: Record<string, Paper>) =>
  savingResults({} as DeclarationTask, 'T').send(papers, async () => undefined)

const paper = (examScore: string): Paper => ({ mode: '', examScore, photos: [] })
const scores = () => Object.values(stored.personTctpPermitResult!).map(({ examScore }) => examScore)
beforeEach(() => {
  ask.mockClear()
  drafts.clear()
  isAnswerLost = false
  stored = { personTctpPermitResult: { a: resultOf(paper('95')) } }
})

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
  await save({ a: { ...paper('60'), over: resultOf(paper('95')) } })
  expect([scores(), ask.mock.calls.length]).toEqual([['60'], 0])
})

it('nobody is asked about the own score whose answer got lost', async () => {
  isAnswerLost = true
  await save({ b: paper('91') })
  isAnswerLost = false
  await save({ b: paper('19') })
  expect([scores(), ask.mock.calls.length]).toEqual([['95', '19'], 0])
})
