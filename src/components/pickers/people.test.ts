/*
 * Checks the rules around choosing people: what a search asks for, which scanned texts count as
 * codes, who may work on a plan, and how differently shaped records are read. The last part runs
 * the storing of the own team through the real paging against a mocked server. Session and storage
 * are mocked as well, and the shared user object is changed by that last test.
 */
import { expect, it, vi } from 'vitest'

const { get, write, me } = vi.hoisted(() => ({
  get: vi.fn(),
  write: vi.fn(),
  me: { teamId: 'team', unitId: 'unit', changeOrg: false },
}))
vi.mock('@/common/session', () => ({ personInfo: () => me }))
vi.mock('@/common/httpServiceZQ', () => ({ get }))
vi.mock('@/common/storage', () => ({ write }))
vi.mock('@/common/locationSaveHelper/network', () => ({ getNetStateIsOffline_sync: () => false }))
const { getNewItem, isPersonCode, personQuery, personText, planStaffProblem, storeTeamPeople } =
  await import('./people')

// One character beyond Latin-1 makes the text a name, otherwise it is an account. The own team
// goes before the wide codes, which would leave the group empty.
it.each([
  ['周', '', false, { name: '周', userAccount: '', groupId: 'unit' }],
  ['zhou1', '', false, { name: '', userAccount: 'zhou1', groupId: 'unit' }],
  ['', 'CODE_SELF_PERSON', false, { groupId: 'unit' }],
  ['', 'CODE_PLAN_PERSON', false, { groupId: '' }],
  ['', 'CODE_PLAN_PERSON', true, { groupId: 'team' }],
])('asks for "%s" of %s', (text, code, ownTeam, query) => {
  expect(personQuery({ text, code, ownTeam })).toMatchObject(query)
})

// Lengths 6 and 11 pass whatever they hold. A text of ten needs its three stars at index 3, so the
// one with stars at index 1 fails.
it.each([
  ['RY:anything', true],
  ['123456', true],
  ['12345678901', true],
  ['abc***defg', true],
  ['a***bcdefg', false],
  ['1234567', false],
])('knows %s as a person code: %s', (text, known) => {
  expect(isPersonCode(text)).toBe(known)
})

// The last row has a team and is stopped by its pool alone. Own staff need a workplace, outside
// staff a team, and service staff neither.
it.each([
  [{ discriminator: 'MAIN_PERSON', productive: true, groupPathName: 'a', pool: 'WORKING' }, undefined],
  [{ discriminator: 'MAIN_PERSON', productive: false, groupPathName: 'a', pool: 'WORKING' }, '非生产性人员'],
  [{ discriminator: 'MAIN_PERSON', productive: true, pool: 'WORKING' }, '没有工作单位'],
  [{ discriminator: 'OUT_PERSON', pool: 'WORKING' }, '没有队伍'],
  [{ discriminator: 'SERVICE_PERSON', pool: 'WORKING' }, undefined],
  [{ discriminator: 'OUT_PERSON', teamId: 't', pool: 'INACTIVE' }, '不在工作池'],
])('tells who may work on a plan', (item, problem) => {
  expect(planStaffProblem(item)).toBe(problem)
})

it('reads a person in each of the three forms', () => {
  const worker = { groupId: 'g', groupName: '一班', organizationPathName: 'A/B/C/D' }
  const item = {
    person: { id: 'p', name: '周明', userAccount: 'zm' },
    worker,
    tctps: [{ specialities: ['a', 'b'] }, { specialities: ['b', 'c'] }],
  }
  // The specialities of both qualifications are merged without the double b, in the order they
  // first occur.
  expect(getNewItem(item)).toMatchObject({
    id: 'p',
    name: '周明',
    specialities: ['a', 'b', 'c'],
    guroupName: '一班',
  })
  // A path of more than two parts loses its first two, so A/B/C/D becomes C/D after the account.
  expect(personText(item)).toEqual({ name: '周明', note: 'zm C/D' })
  expect(personText({ personName: '林', expiringDate: 3 }).name).toBe('林[剩余3天]')
})

const crowd = (size: number) => Array.from({ length: size }, (_, id) => ({ id: `${id}` }))
// Pages hold 200, so 450 people take three requests. A total of 8000 exceeds the 1000 that may be
// kept, so loading ends after the first answer and an empty list is written. While another
// organisation is looked at, nothing is asked or written.
it.each<[string, number, boolean, number, object[] | undefined]>([
  ['all of a large team', 450, false, 3, crowd(450)],
  ['nobody of a whole company, which is not even loaded', 8000, false, 1, []],
  ['the own team while another organisation is looked at', 20, true, 0, undefined],
])('keeps %s', async (_, size, changeOrg, requests, kept) => {
  vi.clearAllMocks()
  me.changeOrg = changeOrg
  const team = crowd(size)
  // Serves pages counted from 1: page 3 of 450 people holds the last 50.
  get.mockImplementation(async (_path: string, { page, size }: { page: number; size: number }) => ({
    success: true,
    data: { items: team.slice((page - 1) * size, page * size), total: team.length },
  }))
  await storeTeamPeople()
  expect(get).toHaveBeenCalledTimes(requests)
  expect(write.mock.calls).toEqual(kept ? [['teamPeople', kept]] : [])
})
