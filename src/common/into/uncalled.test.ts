/*
 * Runs `getUserList` against a fake tool server that logs each request by the last part of its
 * path and answers from a table refilled before each test.
 */
import { beforeEach, expect, it, vi } from 'vitest'

/**
 * `vi.mock` is lifted above the imports, so what its factory uses must be hoisted too.
 */
const asked = vi.hoisted(() => [] as [string, object][])
const replies = vi.hoisted(() => ({}) as Record<string, unknown[]>)
vi.mock('./api', () => ({
  toolServer: {
    get: async (path: string, query: object) => {
      const name = path.split('/').at(-1)!
      asked.push([name, query])
      return { success: true, data: replies[name] }
    },
  },
}))
const { getUserList } = await import('./uncalled')

beforeEach(() => {
  asked.length = 0
  Object.assign(replies, {
    companyList: [{ id: 'city' }],
    baseOrganizationList: [{ OBJ_ID: 'unit' }],
    listAllByCompId: [{ id: 'department' }],
    findByDept: [{ id: 'team' }],
    listStation: [{ id: 'store' }],
  })
})

// The last number counts requests down to the stores: a start at the second of five levels leaves
// 4.
it.each([
  [{ isProvince: 1 }, 'companyList', {}, 5],
  [{ isCompany: 1, isCityUser: 1, COMPANYID: 'c' }, 'baseOrganizationList', { parentId: 'c', bmxz: 'dw' }, 4],
  [{ isCompany: 1, isCityUser: 0, COMPANYID: 'c' }, 'listAllByCompId', { compId: 'c' }, 3],
  [{ isDepartment: 1, DEPARTMENTID: 'd' }, 'findByDept', { deptId: 'd' }, 2],
])('%o begins on the own level', async (user, first, query, levels) => {
  await getUserList(user)
  expect(asked[0]).toEqual([first, query])
  expect(asked).toHaveLength(levels)
})

it('ends where nothing lies below, and asks nothing for somebody without a level', async () => {
  // The empty list itself stays in the result, while the levels below it get no member.
  replies.baseOrganizationList = []
  expect(await getUserList({ isProvince: 1 })).toEqual({ shiArray: [{ id: 'city' }], companyArray: [] })
  asked.length = 0
  // A missing `isCityUser` is not the same as 0 or false, so no level is chosen.
  await getUserList({ isCompany: 1 })
  expect(asked).toEqual([])
})
