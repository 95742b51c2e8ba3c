/*
 * Plays two people who edit the same record, and checks what is merged by itself and what somebody
 * has to choose about. The merging tests go through `reopened`, which edits two copies, takes the
 * changes of the first and lays them over the second. What comes back is the merged record, the
 * groups still in dispute, and the record as it was written. The last tests ask `partAt` and
 * `isSame` directly.
 */
import { expect, it } from 'vitest'
import { changesOf, copy, isSame, joined, layOver, partAt, type Rules } from './changes'

/**
 * Each list is matched in another way: members by `personId`, photos by their file since `type` is
 * a number, papers by their pictures, and contracts by their whole content.
 */
const record = {
  name: '线路一队',
  remark: '',
  owner: { id: 'u1', name: '城东所' },
  contracts: [
    { name: '一标', until: '2027-01-01' },
    { name: '二标', until: '2027-02-01' },
  ],
  members: [
    { personId: 'p1', job: 'A' },
    { personId: 'p2', job: 'A' },
  ],
  photos: [{ type: 0, fileId: 'f1' }] as { type: 0; fileId?: string; filePath?: string }[],
  papers: [{ name: '营业执照', until: '2027-01-01', photos: [{ fileId: 'f9' }] }],
}
type Team = typeof record
type Edit = (team: Team) => unknown

/** One phone is killed after its edit; the record is read again after somebody else's. */
function reopened(mine: Edit, theirs: Edit, rules: Rules = {}, bundles: string[][] = []) {
  // Edits change what they are given, so each side gets its own copy and `record` stays as it is
  // for the next test.
  const [written, now] = [copy(record), copy(record)]
  mine(written)
  theirs(now)
  // The changes are copied as if they had been stored as JSON. Otherwise both sides would share
  // objects, and a change to one would show in the other.
  const disputed = layOver(now, copy(changesOf(record, written, bundles)), { ids: ['personId'], ...rules })
  return { now, disputed, written }
}
const nothing = () => undefined
/**
 * Chooses the own value for each change of each group.
 */
const take = (disputed: ReturnType<typeof reopened>['disputed']) =>
  disputed.flat().forEach(change => change.take())

const edits: [string, Edit][] = [
  ['a text', team => (team.name = '线路二队')],
  ['a text that is emptied', team => (team.name = '')],
  ['a part', team => Object.assign(team.owner, { id: 'u2', name: '城西所' })],
  ['an element that comes first', team => team.contracts.unshift({ name: '零标', until: '2027-03-01' })],
  ['an element twice', team => team.contracts.push({ ...team.contracts[0]! })],
  ['an element that goes', team => team.contracts.shift()],
  ['an element', team => (team.members[1]!.job = 'B')],
  ['another order', team => team.members.reverse()],
  ['a new photo', team => team.photos.push({ type: 0, filePath: 'new.jpg' })],
  ['several', team => Object.assign(team, { remark: '急', members: [] })],
]
// Alone, the server's list is untouched and is replaced as a whole, so the order comes back too.
// Where both did the same, equal values are skipped, and a pushed element isn't added a second
// time.
it.each(edits)('%s is there again, and once where somebody else has done the same', (_, edit) => {
  const alone = reopened(edit, nothing)
  expect(alone).toMatchObject({ now: alone.written, disputed: [] })
  const both = reopened(edit, edit)
  expect(both).toMatchObject({ now: both.written, disputed: [] })
})

// Elements of the server keep their places and own new ones go to the end, so "四标" stands before
// "三标". With p1 removed here and p2 there, both removals count and the list ends empty.
it.each<[string, Edit, Edit, Partial<Team>]>([
  [
    'other members',
    team => (team.remark = '急'),
    team => (team.name = '线路二队'),
    { remark: '急', name: '线路二队' },
  ],
  [
    'new elements on both sides',
    team => team.contracts.push({ name: '三标', until: '2027-03-01' }),
    team => team.contracts.push({ name: '四标', until: '2027-04-01' }),
    {
      contracts: [
        ...record.contracts,
        { name: '四标', until: '2027-04-01' },
        { name: '三标', until: '2027-03-01' },
      ],
    },
  ],
  ['one goes here, another there', team => team.members.shift(), team => team.members.pop(), { members: [] }],
  [
    'one is changed here, another there',
    team => (team.members[0]!.job = 'B'),
    team => (team.members[1]!.job = 'C'),
    {
      members: [
        { personId: 'p1', job: 'B' },
        { personId: 'p2', job: 'C' },
      ],
    },
  ],
  [
    'one paper is changed on both sides',
    team => (team.papers[0]!.name = '执照'),
    team => (team.papers[0]!.until = '2028-01-01'),
    { papers: [{ name: '执照', until: '2028-01-01', photos: [{ fileId: 'f9' }] }] },
  ],
  [
    'a photo that had arrived before the app ended',
    team => team.photos.push({ type: 0, filePath: 'new.jpg', fileId: 'f2' }),
    team => team.photos.push({ type: 0, fileId: 'f2' }),
    {
      photos: [
        { type: 0, fileId: 'f1' },
        { type: 0, fileId: 'f2' },
      ],
    },
  ],
])('keeps both: %s', (_, mine, theirs, expected) => {
  const { now, disputed } = reopened(mine, theirs)
  expect(disputed).toEqual([])
  // All that neither side touched has to be as before.
  expect(now).toEqual({ ...record, ...expected })
})

// `of` reads the value in question, `now` is what it reads before the choice and `chosen` after
// it. For an element that one side removed it is the length: taking the own change adds the
// element again, or removes it.
it.each<[string, Edit, Edit, (team: Team) => unknown, unknown, unknown]>([
  [
    'a text',
    team => (team.name = '线路二队'),
    team => (team.name = '线路三队'),
    team => team.name,
    '线路三队',
    '线路二队',
  ],
  [
    'an element of a list',
    team => (team.members[0]!.job = 'B'),
    team => (team.members[0]!.job = 'C'),
    team => team.members[0]!.job,
    'C',
    'B',
  ],
  [
    'an element that somebody else has taken away',
    team => (team.members[0]!.job = 'B'),
    team => team.members.shift(),
    team => team.members.length,
    1,
    2,
  ],
  [
    'an element that was taken away here',
    team => team.members.shift(),
    team => (team.members[0]!.job = 'C'),
    team => team.members.length,
    2,
    1,
  ],
])(
  'asks about %s that both have changed, and keeps the server’s until then',
  (_, mine, theirs, of, now, chosen) => {
    // `take` works on `found.now` itself, so the same object is read before and after.
    const found = reopened(mine, theirs)
    expect(of(found.now)).toBe(now)
    expect(found.disputed).toHaveLength(1)
    take(found.disputed)
    expect(of(found.now)).toBe(chosen)
  },
)

it('never mixes the id of one with the name of another', () => {
  // Nobody else changed the name, so without the bundle it would be taken at once and stand beside
  // the id u3.
  const bundles = joined([], ['owner.id', 'owner.name'])
  const { now, disputed } = reopened(
    team => Object.assign(team.owner, { id: 'u2', name: '城西所' }),
    team => Object.assign(team.owner, { id: 'u3' }),
    {},
    bundles,
  )
  expect(now.owner).toEqual({ id: 'u3', name: '城东所' })
  // One group holds both changes, so there is one choice to make.
  expect(disputed).toHaveLength(1)
  take(disputed)
  expect(now.owner).toEqual({ id: 'u2', name: '城西所' })
})

// Both members are disputed. On a new record the own remark is taken without asking, while the
// name is listed in `given` and stays the opener's.
it('on something new, what was written stands, but for what the opener hands over', () => {
  const mine: Edit = team => Object.assign(team, { name: '线路二队', remark: '急' })
  const theirs: Edit = team => Object.assign(team, { name: '线路三队', remark: '缓' })
  const { now, disputed } = reopened(mine, theirs, { isNew: true, given: ['name'] })
  expect(disputed).toEqual([])
  expect(now).toMatchObject({ name: '线路三队', remark: '急' })
})

// The owner is no list, so `known` doesn't matter. The member is found by `personId`. A contract
// has no id to be found by, so the whole list is the answer.
it.each([
  ['owner.name', { name: '' }, record.owner],
  ['members.job', { personId: 'p2' }, record.members[1]],
  ['contracts.until', { name: '二标' }, record.contracts],
])('a form knows which of its lines a change of %s is about', (path, known, line) => {
  // `toBe` asks for the very object of the record, not for one like it.
  expect(partAt(record, path, known, ['personId'])).toBe(line)
})

// None of these has a numeric `type`, so the file doesn't stand for the whole record and the
// titles are compared too.
it.each([{ fileId: 'f1' }, { fileId: [] }, { filePath: 'report.pdf' }])(
  'tells records apart that have the same file: %j',
  file => expect(isSame({ ...file, title: '手册' }, { ...file, title: '操作手册' })).toBe(false),
)
