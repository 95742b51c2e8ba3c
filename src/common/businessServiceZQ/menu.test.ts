import { beforeEach, expect, it, vi } from 'vitest'

const stored = vi.hoisted((): Record<string, unknown> => ({}))
vi.mock('@/common/storage', () => ({
  peek: (key: string) => stored[key] ?? [],
  read: (key: string) => stored[key] ?? [],
  write: async (key: string, value: unknown) => void (stored[key] = value),
}))
vi.mock('@/common/session', () => ({ personInfo: () => stored.personInfo }))
vi.mock('./queries', () => ({ getPlans: vi.fn() }))
vi.mock('./plans', () => ({ getPlanCamera: vi.fn() }))
vi.mock('@/common/httpServiceZQ', () => ({ get: vi.fn(), put: vi.fn() }))
const { getLayoutArray, getUserLayout } = await import('./menu')

const texts = async () => (await getLayoutArray()).flatMap(group => group.menus.map(menu => menu.text))
beforeEach(() => Object.keys(stored).forEach(key => delete stored[key]))

const main = { discriminator: 'MAIN_PERSON' }
const outside = { discriminator: 'OUT_PERSON' }
it.each([
  [main, [], [], []],
  [{ ...main, isSafetyDept: true }, [], [], ['排行榜']],
  [{ ...main, userRole: ['X', 'CONTROL_CENTER_MANAGER'] }, [], [], ['监督视频']],
  [
    main,
    ['DUTYPLA:QUERY', 'DUTYMANAGE:QUEY', 'INSPECTIONS:NEW'],
    [],
    ['督导计划管理', '督导记录管理', '检查结果录入'],
  ],
  [outside, ['DUTYPLA:QUERY', 'DUTYMANAGE:QUEY', 'INSPECTIONS:NEW'], [], []],
  [main, ['DAILYPLA:NEW'], [], []],
  [main, ['DAILYPLA:NEW'], ['DAYINSPECTOR:NEW'], ['检查计划编制']],
  [main, [], ['OTP_TEAM'], ['车辆查询']],
])('offers a person what the permissions give', async (person, power, powerPC, menu) => {
  Object.assign(stored, { personInfo: person, quv_power: power, quv_powerPC: powerPC })
  expect(await texts()).toEqual(menu)
})

it('sends an outside person to their own team query', async () => {
  Object.assign(stored, { personInfo: outside, quv_powerPC: ['OTP_COMPANY', 'OTP_TEAM'] })
  expect((await getLayoutArray())[0]!.menus[0]!.url).toBe('/pages/comm/ranksQuery?type=search')
})

it('keeps the shortcuts in the order of the person and drops lost ones', async () => {
  Object.assign(stored, {
    personInfo: main,
    quv_power: ['DAILYGROUP:QUERY', 'CAR:NEW'],
    userMenus_storage: ['gone', 'bzgk', 'cldj', 'bzgk'],
  })
  expect((await getUserLayout()).map(entry => entry.text)).toEqual(['低压抢修', '班组管控', '车辆登记'])
  expect(stored.userMenus_storage).toEqual(['bzgk', 'cldj'])
})
