import { beforeEach, expect, it, vi } from 'vitest'
import type { Team } from '@/areas/teams/team'
import { done, failed } from '@/common/result'

const server = vi.hoisted(() => ({
  sent: [] as { path: string; body: Record<string, unknown> }[],
  refuses: '',
}))
vi.mock('@/common/httpServiceZQ', () => ({
  withQuery: (path: string, { defineKey = '' }: { defineKey?: string }) => `${path} ${defineKey}`,
  get: async () => done(),
  post: async (path: string, body: Record<string, unknown>) => {
    server.sent.push({ path, body })
    return body.name === server.refuses ? failed('refused', '') : done({ id: `C${server.sent.length}` })
  },
}))
vi.mock('@/common/util/uploads', () => ({ uploadNew: async () => done([]) }))
vi.mock('@/common/businessServiceZQ/dictionary', () => ({ dictionary: () => [], getDictText: () => '' }))
vi.mock('@/platform/ui', () => ({ toast: () => undefined }))
const { newRegistration, registering, registrationChecks, sentRegistration } = await import('./registration')

const team = (leaderName: string) =>
  ({
    form: { shortName: '云溪', leaderName },
    specialities: [],
    groups: [],
    isProject: false,
  }) as unknown as Team
const registration = (kind: string) => {
  const form = newRegistration(kind)
  Object.assign(form.company, { name: '长风电力', shortName: '长风' })
  form.teams = [team('罗强'), team('姚刚')]
  return form
}
async function register(kind: string) {
  const sent = await sentRegistration(registration(kind), false)
  return sent.success ? registering.send(sent.data, async () => undefined) : sent
}
const kinds = () =>
  server.sent.map(({ path }) => (path.includes('_committed') ? 'commit' : path.split(' ')[1]!.split('_')[1]))
beforeEach(() => Object.assign(server, { sent: [], refuses: '' }))

it('commits a company once, after all of its teams', async () => {
  expect((await register('POWER')).success).toBe(true)
  expect(kinds()).toEqual(['COMPANY', 'TEAM', 'TEAM', 'commit'])
  expect(server.sent[2]!.body).toMatchObject({ companyId: 'C1', name: '长风云溪姚刚队' })
})
it('commits nothing when a team is refused, and sends no teams of a manufacturer', async () => {
  server.refuses = '长风云溪姚刚队'
  expect((await register('POWER')).success).toBe(false)
  expect(kinds()).not.toContain('commit')
  server.sent = []
  await register('MANUFACTURER')
  expect(kinds()).toEqual(['COMPANY', 'commit'])
})

const first = (form: ReturnType<typeof registration>, again = false) =>
  registrationChecks(form, again).find(check => check.when)?.toast
it.each([
  ['POWER', [], '请在承包商资质中添加建筑企业资质'],
  ['BUILDING', ['CONSTRUCTION_BUSINESS_LICENSE'], '请在承包商资质中添加安全生产许可证'],
  ['OTHER', ['BUSINESS_LICENSE'], '请在承包商资质中添加法人代表资格证书'],
  [
    'OTHER',
    ['BUSINESS_LICENSE', 'LEGAL_REPRESENTATIVE_LICENSE'],
    '请添加日期是今天及以后的保险信息,安全管理培训证书',
  ],
])('tells a company of the kind %s with %o what is missing', (kind, types, toast) => {
  const form = registration(kind)
  for (const [key, text] of Object.entries(form.company))
    if (!text) Object.assign(form.company, { [key]: 'x'.repeat(18) })
  form.credentials = ['OTHER_QUALIFICATIONS', ...types].map(type => ({
    type,
    grade: '',
    qualificationCertificateNo: '1',
    validityDate: '',
    photos: [],
    valid: true,
  }))
  // Its teams come last on the form.
  form.teams = []
  expect(first(form)).toBe(toast)
  form.company.legalPersonPhone = '138****0001'
  expect(first(form)).toBe('请输入法人联系电话')
})
