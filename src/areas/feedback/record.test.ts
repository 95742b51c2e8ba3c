/*
 * Checks which steps a person may take on a feedback item, how a stored answer is recognised, and
 * that a step is held back when somebody else was faster. Session, storage and requests are
 * mocked: the signed-in person is "me" of the department "safety", found plays get and sent plays
 * post.
 */
import { expect, it, vi } from 'vitest'

vi.mock('@/common/session', () => ({ personInfo: () => ({ deptId: 'safety' }) }))
vi.mock('@/common/storage', () => ({ read: () => 'me', peek: () => ({}) }))
/**
 * vi.mock is lifted above the constants of the file, so what its factories name has to be made
 * with vi.hoisted.
 */
const found = vi.hoisted(() => vi.fn())
const sent = vi.hoisted(() => vi.fn())
vi.mock('@/common/httpServiceZQ', () => ({ get: found, post: sent, withQuery: (path: string) => path }))
vi.mock('@/common/businessServiceZQ/queries', () => ({}))
const { getAnswerers, handling, isRated, linesOf, stepsOf } = await import('./record')

/**
 * Holds the very words by which an entry of the history counts as a solution.
 */
const solved = { history: '沈安答复：解决，问题已解决。' }
const answered = { reply: '<p>好</p>', history: [solved] }
const rated = { ...answered, satisfaction: 2 }
// The last column names the allowed steps in the order in which stepsOf lists them. With two
// solutions in the history even a rated answer can't be followed by another, so that row expects
// nothing.
it.each([
  ['its writer, before an answer', { submitPersonId: 'me' }, ''],
  ['its writer, after an answer', { submitPersonId: 'me', ...answered }, 'rate'],
  ['its writer, who gave stars', { submitPersonId: 'me', ...rated }, ''],
  ['its writer, though of the answering department', { submitPersonId: 'me', replyGroupId: 'safety' }, ''],
  ['the department, before an answer', { replyGroupId: 'safety' }, 'answer assign'],
  ['the department, before the stars', { replyGroupId: 'safety', ...answered }, ''],
  ['who was assigned, after the stars', { disposePersonId: 'me', ...rated }, 'answer assign'],
  [
    'the department, after two solutions',
    { replyGroupId: 'safety', ...rated, history: [solved, solved] },
    '',
  ],
  ['anybody else', { ...rated }, ''],
])('tells what can be done by %s', (_, item, expected) => {
  const steps = Object.entries(stepsOf({ id: '1', ...item }))
  expect(
    steps
      .filter(([, may]) => may)
      .map(([name]) => name)
      .join(' '),
  ).toBe(expected)
})

it('leaves the stars with the answer that they were given for', () => {
  const stars = { history: '周明远评价', satisfaction: 2 }
  const item = { id: '1', ...rated, history: [solved, stars] }
  expect(isRated(item)).toBe(true)
  // The last stars stand at index 1 and a solution follows at index 2, so they belong to the
  // answer before it.
  expect(isRated({ ...item, history: [...item.history, solved] })).toBe(false)
  // The history may not tell when they were given.
  expect(isRated({ ...item, history: [solved] })).toBe(true)
})

it('keeps the paragraphs of an answer apart', () => {
  // Closing tags and breaks become line ends, opening tags vanish, and the line end after the last
  // paragraph is trimmed.
  expect(linesOf('<p>一、重启</p><p>二、再试<br>三、来电</p>')).toBe('一、重启\n二、再试\n三、来电')
})

it.each([
  ['the own answer', { disposePersonId: 'me', reply: '<p>已修复</p>', history: [{}] }, ['1']],
  ["a colleague's, in the same words", { disposePersonId: 'other', reply: '<p>已修复</p>' }, []],
  ['an own one with other words', { disposePersonId: 'me', reply: '<p>稍等</p>' }, []],
])('knows an answer by its words and its writer: %s', async (_, known, traces) => {
  // A trace is the length of the history as text, so the single entry of the first row gives "1".
  // A different writer or other words give no trace.
  found.mockResolvedValueOnce({ success: true, data: known })
  const { traces: ask } = handling({ id: '1' }, 'answer')
  expect(await ask!({ reply: '已修复', disposePersonId: 'me' }, {})).toMatchObject({ data: traces })
})

const theirs = { disposePersonId: 'other', disposePerson: '沈安' }
const stars = { ...rated, ...theirs, replyGroupId: 'safety' }
const open = { replyGroupId: 'safety' }
// The columns are the step, the item as the user read it, the item as the server has it now, and
// the expected message. Being assigned to a colleague stops another assignment, but not an answer
// from the department.
it.each([
  ['assign', open, { ...open, ...answered, ...theirs }, '已由他人处理：沈安'],
  ['assign', open, { ...open, ...theirs }, '该反馈已指派给沈安'],
  ['assign', stars, { ...stars, reply: '正在处理' }, '已由他人处理：沈安'],
  ['assign', stars, stars, undefined],
  ['answer', open, { ...open, ...answered, ...theirs }, '已由他人处理：沈安'],
  ['answer', open, { ...open, ...theirs }, undefined],
  ['answer', stars, { ...stars, reply: '正在处理' }, '已由他人处理：沈安'],
  // A refusal is the server's own then: who answered long ago has nothing to do with it.
  ['answer', stars, stars, undefined],
] as const)('overrules nothing that was done since by "%s" (%#)', async (step, read, now, told) => {
  // Answers every call, since send reads the item before it posts and others reads it once more.
  found.mockResolvedValue({ success: true, data: { id: '1', ...now } })
  // Without the reset, the posts of earlier rows would be counted too.
  sent.mockReset().mockResolvedValue({ success: true })
  const { send, others } = handling({ id: '1', ...read }, step)
  const reply = await send({}, async () => {})
  expect(reply).toMatchObject(told ? { success: false, message: told } : { success: true })
  expect(sent).toHaveBeenCalledTimes(told ? 0 : 1)
  expect(await others!({})).toBe(told)
})

it('offers everybody of a large group as answerer, and a page of people where there is no group', async () => {
  // 893 people need two pages of 500. Those from 801 on share one name, so they need a note to be
  // told apart, while the first person needs none.
  const crowd = Array.from({ length: 893 }, (_, id) => ({
    person: { id: `${id}`, ucUserId: `U${id}`, userAccount: `yx${id}`, name: id > 800 ? '黄涛' : `甲${id}` },
    worker: { organizationPathName: '云溪/一班' },
  }))
  // Pages count from 1: page 2 gives the slice from 500 on, which is 393 people.
  found.mockImplementation(async (_: string, { page, size }: { page: number; size: number }) => ({
    success: true,
    data: { items: crowd.slice((page - 1) * size, page * size), total: crowd.length },
  }))
  const all = await getAnswerers('G')
  expect(all.success && [all.data.length, all.data[0]!.note, all.data.at(-1)!.note]).toEqual([
    893,
    undefined,
    'yx892 云溪/一班',
  ])
  const some = await getAnswerers()
  expect(some.success && some.data).toHaveLength(500)
})
