import { expect, it } from 'vitest'
import { done, failed, type Result } from '@/common/result'
import { eachRow, usePagedList, type Next, type Rows } from './usePagedList'

const numbers = (next: Next, count: number) =>
  Array.from({ length: Math.max(0, Math.min(next.size, count - next.offset)) }, (_, at) => next.offset + at)

it('grows to its end, however the server tells it', async () => {
  for (const end of [{}, { total: 5 }, { pages: 3 }]) {
    const list = usePagedList({ size: 2, load: async next => done({ rows: numbers(next, 5), ...end }) })
    await list.reload()
    while (list.state === 'more') await list.more()
    expect(list.rows).toEqual([0, 1, 2, 3, 4])
    expect(list.isEmpty).toBe(false)
  }
  const none = usePagedList({ load: async () => done({ rows: [] }) })
  expect(none.isEmpty).toBe(false)
  await none.reload()
  expect(none.isEmpty).toBe(true)
})

it('ends where a service gives the same page again and again', async () => {
  let asked = 0
  const list = usePagedList({
    size: 2,
    keyOf: row => row,
    load: async () => (asked++ > 20 ? failed('unanswered', '') : done({ rows: [1, 2] })),
  })
  await list.reload()
  await list.more()
  expect([list.state, list.rows]).toEqual(['end', [1, 2]])
})

it('drops a reply that a reload has overtaken', async () => {
  const replies: ((reply: Result<Rows<string>>) => void)[] = []
  const list = usePagedList<string>({ load: () => new Promise(resolve => replies.push(resolve)) })
  const [first, second] = [list.reload(), list.reload()]
  replies[1]!(done({ rows: ['new'] }))
  replies[0]!(done({ rows: ['old'] }))
  await Promise.all([first, second])
  expect(list.rows).toEqual(['new'])
})

it('keeps what it shows when a page fails, and asks for the same page again', async () => {
  let broken = false
  const asked: number[] = []
  const list = usePagedList({
    size: 2,
    load: async next => {
      asked.push(next.page)
      return broken ? failed('unanswered', '') : done({ rows: numbers(next, 3) })
    },
  })
  await list.reload()
  broken = true
  await list.more()
  expect([list.state, list.rows]).toEqual(['failed', [0, 1]])
  broken = false
  await list.more()
  expect([list.state, list.rows, asked]).toEqual(['end', [0, 1, 2], [1, 2, 2]])
  broken = true
  await list.reload()
  expect([list.state, list.rows]).toEqual(['failed', [0, 1, 2]])
})

it('loads on until a page of kept rows stands', async () => {
  const list = usePagedList({
    size: 4,
    load: async next => done({ rows: numbers(next, 40) }),
    keep: row => row % 8 === 7,
  })
  await list.reload()
  expect(list.rows).toEqual([7, 15, 23, 31])
})

it('goes on with what was sought, not with what has been typed since', async () => {
  const form = { text: 'a' }
  const asked: string[] = []
  const list = usePagedList({
    size: 2,
    conditions: () => form,
    load: async (next, { text }) => {
      asked.push(text)
      return done({ rows: numbers(next, 6) })
    },
  })
  await list.reload()
  form.text = 'b'
  await list.more()
  await list.reload()
  expect(asked).toEqual(['a', 'a', 'a', 'a'])
  await list.restart()
  expect(asked.at(-1)).toBe('b')
})

it('shows no rows of former conditions beside those asked for', async () => {
  let first = 0
  let broken = false
  const list = usePagedList({
    size: 2,
    load: async next =>
      broken && next.page === 2 ? failed('unanswered', '') : done({ rows: numbers(next, 6) }),
    keep: row => row >= first,
  })
  await list.reload()
  first = 2
  broken = true
  await list.reload()
  expect([list.state, list.rows]).toEqual(['failed', []])
  broken = false
  await list.more()
  expect(list.rows).toEqual([2, 3])
  broken = true
  await list.restart()
  expect(list.rows).toEqual([])
})

it("offers another try after an answer that can't be read, and passes over a record that can't", async () => {
  const answers = [undefined, [{ plan: { id: 'a' } }, {}, { plan: { id: 'b' } }]]
  const list = usePagedList({
    load: async () =>
      done({ rows: eachRow(answers.shift()! as { plan?: { id: string } }[], ({ plan }) => plan!.id) }),
  })
  await list.reload()
  expect(list.state).toBe('failed')
  await list.more()
  expect([list.rows, list.gaps, list.state]).toEqual([['a', 'b'], 1, 'end'])
})

/** Records that others add to and take from while somebody reads. */
function shared(count: number, more = {}) {
  const asked: number[] = []
  const records = numbers({ page: 1, size: count, offset: 0 }, count).map(id => ({ id }))
  let tells = true
  let broken = 0
  let times = 0
  const list = usePagedList<{ id: number }>({
    size: 10,
    keyOf: ({ id }) => id,
    load: async ({ page, size }) => {
      asked.push(page)
      if (page === broken && times-- > 0) return failed('unanswered', '')
      const rows = records.slice((page - 1) * size, page * size)
      return done({ rows, ...(tells && { total: records.length }) })
    },
    ...more,
  })
  const ids = () => list.rows.map(({ id }) => id)
  return {
    list,
    records,
    asked,
    ids,
    hideTotal: () => (tells = false),
    breakAt: (page: number, often = Infinity) => void ([broken, times] = [page, often]),
  }
}

it('a reload brings as many records as were there, one from the top a page', async () => {
  const { list, records, asked, ids } = shared(70, { keep: ({ id }: { id: number }) => id % 2 })
  await list.reload()
  await list.more()
  await list.more()
  expect(ids().at(-1)).toBe(59)
  records.splice(45, 1)
  // The first one is overtaken.
  await Promise.all([list.reload(), list.reload()])
  expect([ids().at(-1), ids().length]).toEqual([59, 29])
  for (const again of [list.refresh, list.restart]) {
    asked.length = 0
    await again()
    expect(asked).toEqual([1, 2])
  }
})

it('a reload that breaks off leaves the list as it was, and the next try brings all of it', async () => {
  const { list, asked, ids, breakAt } = shared(70)
  await list.reload()
  while (ids().length < 50) await list.more()
  breakAt(4)
  await list.reload()
  expect([ids().length, list.state]).toEqual([50, 'failed'])
  breakAt(4, 1)
  asked.length = 0
  await list.more()
  expect([ids().length, list.state, asked.toSorted()]).toEqual([50, 'more', [1, 2, 3, 4, 4, 5]])
})

it.each(['reload', 'more'] as const)('who decides during a %s keeps his place', async busy => {
  const { list, records, ids } = shared(90)
  await list.reload()
  while (ids().length < 50) await list.more()
  for (const _ of [1, 2, 3]) {
    const answer = list[busy]()
    list.drop(records.shift()!)
    if (busy === 'more') await answer
  }
  await list.reload()
  expect(ids().length).toBeGreaterThanOrEqual(50)
})

it('while others add and finish records, each is shown once', async () => {
  for (const tellsTotal of [true, false]) {
    const { list, records, ids, hideTotal } = shared(35)
    if (!tellsTotal) hideTotal()
    await list.reload()
    // A whole page of them.
    records.unshift(...Array.from({ length: 10 }, (_, at) => ({ id: 100 + at })))
    await list.more()
    records.splice(0, 7)
    while (list.state === 'more') await list.more()
    expect(ids().filter(id => id < 100)).toEqual(numbers({ page: 1, size: 35, offset: 0 }, 35))
  }
})

it.each([true, false])(
  'a record that was taken out is gone at once, and hides none that moved up',
  async tellsTotal => {
    const { list, records, ids, hideTotal, breakAt } = shared(70)
    if (!tellsTotal) hideTotal()
    await list.reload()
    while (ids().length < 30) await list.more()
    const next = list.more()
    const decided = records.splice(3, 15)
    decided.forEach(row => list.drop({ ...row }))
    expect(ids()).toHaveLength(15)
    await next
    records.splice(0, 12).forEach(list.drop)
    breakAt(3, 1)
    while (list.state !== 'end') await list.more()
    expect(ids()).toEqual(records.map(({ id }) => id))
  },
)

it('shows two records of a page that share a key', async () => {
  const list = usePagedList<{ id: number }>({
    size: 3,
    keyOf: row => row.id,
    load: async ({ page }) =>
      done({ rows: page === 1 ? [{ id: 1 }, { id: 1 }, { id: 2 }] : [{ id: 2 }, { id: 3 }] }),
  })
  await list.reload()
  await list.more()
  expect(list.rows.map(({ id }) => id)).toEqual([1, 1, 2, 3])
})

it('rows that are known by their place alone all stay', async () => {
  const alike = Array.from({ length: 5 }, () => ({ name: '绝缘手套' }))
  const list = usePagedList<{ name: string }>({
    size: 2,
    keyOf: () => undefined,
    load: async ({ offset, size }) => done({ rows: alike.slice(offset, offset + size) }),
  })
  await list.reload()
  while (list.state === 'more') await list.more()
  expect(list.rows).toHaveLength(5)
})
