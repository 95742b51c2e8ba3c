import { beforeEach, expect, it, vi } from 'vitest'
import { done } from '@/common/result'

const file = (number: number) => String(number).repeat(32)
const member = (id: string, groupId?: string) => ({
  person: { id, name: `N${id}` },
  worker: { id: `W${id}`, groupId, job: 'SAFETY_OFFICER' },
})
const server: Record<string, unknown> = {
  '/quv-otp/teams/teamId': {
    id: 'T1',
    name: '恒立城东马大勇队',
    character: 'CONTRACT',
    specialities: ['03', '02'],
    companyId: 'K1',
    leaderId: 'P1',
    leaderName: '马大勇',
    ownerOrganizationId: 'D1',
    leaderAttachmentId: file(1),
    isProject: true,
  },
  '/quv-otp/teams/teamId/contracts': [
    { name: '合同', beginDate: '2026-01-01', endDate: '2028-01-01', attachmentId: `${file(2)},${file(3)}` },
  ],
  '/quv-otp/teams/teamId/groups': [
    { id: 'G1', name: '杆塔班' },
    { id: 'G2', name: '恒立城东本部', project: true },
  ],
  '/quv-otp/extra/teams/teamId/team_worker_persons': [member('1', 'G1'), member('2'), member('3', 'G2')],
  '/quv-otp/companies/companyId': { shortName: '恒立' },
  '/quv-otp/organizations/organizationId/_parent': { shortName: '云溪' },
}
vi.mock('@/common/httpServiceZQ', async original => ({
  ...(await original<object>()),
  withQuery: (path: string) => path,
  get: async (path: string) => done(server[path]),
}))
const { changeMembers, removeGroup, setProject, teamOf } = await import('./form')
const { storedTeam } = await import('./stored')

const stored = async () => {
  const form = await storedTeam('T1')
  if (!form.success) throw new Error('not loaded')
  return form.data
}
const sent = async (form: Awaited<ReturnType<typeof stored>>) => {
  const team = await teamOf(form, 'again')
  if (!team.success) throw new Error('not made')
  return team.data
}
let form: Awaited<ReturnType<typeof stored>>
beforeEach(async () => void (form = await stored()))

it('keeps every member once, every group and every file when a team is admitted again', async () => {
  const team = await sent(form)
  expect(team.workers.map(({ personId, job }) => [personId, job])).toEqual([
    ['1', 'SAFETY_OFFICER'],
    ['3', 'SAFETY_OFFICER'],
    ['2', 'SAFETY_OFFICER'],
  ])
  expect(team.groups.map(group => group.children.map(({ personId }) => personId))).toEqual([['1'], ['3']])
  expect(team.form.personnel.map(({ personId }) => personId)).toEqual(['2'])
  expect(team.contracts[0]!.attachmentIds).toEqual([file(2), file(3)])
  expect(team).toMatchObject({
    originalId: 'T1',
    companyId: 'K1',
    name: '恒立云溪马大勇队',
    projectName: '恒立云溪项目部',
    leaderAttachmentId: file(1),
  })
})

it('loses nobody when a group goes, by itself or with the project', async () => {
  removeGroup(form, form.groups[0]!)
  setProject(form, false)
  const team = await sent(form)
  expect(team.groups).toEqual([])
  expect(team.workers.map(({ personId }) => personId)).toEqual(['1', '2', '3'])
})

it('takes in who was picked and lets go who was unticked; the others keep group and role', () => {
  const added = [{ id: '4', name: 'N4', credentialTypes: ['HEIGHT'] }]
  const members = changeMembers(form.members, { added, removed: ['2'] }, false)
  expect(members.map(({ personId, groupIndex, job }) => [personId, groupIndex, job])).toEqual([
    ['1', 0, 'SAFETY_OFFICER'],
    ['3', 1, 'SAFETY_OFFICER'],
    ['4', -1, 'SKILLED_WORKER'],
  ])
})
