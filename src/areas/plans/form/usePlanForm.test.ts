// @vitest-environment jsdom
import { mount } from '@vue/test-utils'
import { expect, it, vi } from 'vitest'
import { done, failed, type Result } from '@/common/result'
import type { PlanData } from './record'

const phone = vi.hoisted(() => ({
  me: { unitId: 'U1', unitName: '一公司', deptId: 'D1', deptName: '一部' },
  draft: undefined as unknown,
  director: undefined as unknown,
}))
vi.mock('@/common/session', () => ({ personInfo: () => phone.me }))
vi.mock('@/common/session/caches', () => ({ hasDictionaries: () => true }))
vi.mock('@/common/httpServiceZQ', async original => ({
  ...(await original<object>()),
  get: async () => phone.director as Result<object>,
}))
vi.mock('@/composables/useDraft', () => ({
  draftOf: () => phone.draft,
  useDraft: () => ({}),
}))
vi.mock('@/composables/useLeaveQuestion', () => ({ useLeaveQuestion: () => ({}) }))
vi.mock('@/composables/disputes', () => ({ useTeller: () => undefined }))
vi.mock('@/platform/pages', async original => ({ ...(await original<object>()), usePage: () => ({}) }))
const { usePlanForm } = await import('./usePlanForm')

async function opened(draft?: object) {
  let form!: ReturnType<typeof usePlanForm>
  mount({ setup: () => void (form = usePlanForm({ mode: '0' })), render: () => null })
  phone.draft = draft
  await form.load()
  return form
}
const unitsOf = ({
  managementUnitId,
  constructionUnitId,
  constructionUnitName,
  declareGroupId,
}: PlanData) => [managementUnitId, constructionUnitId, constructionUnitName, declareGroupId]

it.each([
  ['his present team', done({ groupId: 'T2', groupDeptName: '二班' }), 'T2'],
  ['the old one, where his record cannot be read', failed('unanswered', ''), 'T1'],
])(
  'a draft from before a move names %s, and the units of today but those that were chosen',
  async (...given) => {
    const [, director, team] = given
    phone.me = { unitId: 'U1', unitName: '一公司', deptId: 'D1', deptName: '一部' }
    const began = { ...(await opened()).plan }
    const plan = { ...began, directorId: 'P', declareGroupId: 'T1', managementUnitId: 'chosen' }
    phone.me = { unitId: 'U2', unitName: '二公司', deptId: 'D2', deptName: '二部' }
    phone.director = director
    const now = await opened({ plan, before: JSON.stringify(began) })
    expect(unitsOf(now.plan)).toEqual(['chosen', 'D2', '二部', team])
  },
)

it('asks how people stand who were taken over, not those who were chosen on the form', async () => {
  phone.director = failed('unanswered', '')
  const began = { ...(await opened()).plan }
  const former = { id: 'former', name: '甲' }
  const plan = { ...began, directorId: 'P', directorName: '乙', personNameList: [former] }
  const form = await opened({ plan, before: JSON.stringify(began) })
  form.setMembers([former, { id: 'chosen', name: '丙', pool: 'WORKING' }])
  expect(form.unasked().map(({ id }) => id)).toEqual(['P', 'former'])
})
