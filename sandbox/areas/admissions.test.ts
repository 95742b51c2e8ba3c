/*
 * Tests how outside companies and teams are admitted, from the form to the records that approval
 * creates. Requests go straight to the handlers that findRoute returns, with no server running.
 * The helpers follow the order the workflow needs: create drafts a command, commit hands it in,
 * and decide lets the leader rule on its latest step. The assertions then read the world itself.
 */
import { beforeAll, beforeEach, expect, it } from 'vitest'
import { loadSettings } from '../keys'
import { findRoute, type Json } from '../server/routes'
import { createWorld, type World } from '../world'
import { outsideCompaniesOf } from '../world/companies'
import { membershipOf } from '../world/personRecords'
import { outsideTeamsOf } from '../world/teams'
import { byAccount, commandsOf } from '../world/workflow'

/**
 * Months count from 0, so this is nine in the morning on 22 December, local time.
 */
const now = new Date(2026, 11, 22, 9).getTime()
let world: World
beforeAll(async () => {
  loadSettings()
  // A static import would be evaluated before loadSettings runs, so the module is loaded here.
  await import('./workflow')
})
// A new world for each test keeps the companies and teams admitted in one from showing up in the
// next.
beforeEach(() => void (world = createWorld(now)))

const ask = <T>(account: string, path: string, query: Record<string, string>, body: Json) =>
  findRoute('POST', path)!.answer({
    method: 'POST',
    path,
    query,
    body,
    headers: {},
    person: byAccount(world, account),
    world,
    now,
  }) as T
const processes = '/quv-otp/commons/process_defines/defineKey'
const create = (defineKey: string, body: Json) =>
  ask<{ id: string }>('outside', processes, { defineKey }, body).id
const commit = (defineKey: string, commandId: string) =>
  ask('outside', `${processes}/commands/commandId/_state/_committed`, { defineKey, commandId }, {})
/**
 * The task to decide on belongs to the command's last step, so the command must be committed
 * first. Operation 1 approves and 8 returns.
 */
const decide = (commandId: string, operation: number) => {
  const { taskId } = commandsOf(world)
    .find(each => each.id === commandId)!
    .steps.at(-1)!
  const body = { taskIdList: [taskId], operation, condition: { msg: '' } }
  ask('leader', '/common-activiti/activiti/task/operationTask', {}, body)
}

const member = (account: string) => ({ personId: byAccount(world, account).id, job: 'SAFETY_OFFICER' })
/**
 * crew2 is listed both in a group and among the workers, while crew3 is a worker without a group.
 * The changes come last and can override any field.
 */
const team = (changes: Json) => ({
  name: '长风云溪罗强队',
  leaderId: byAccount(world, 'crew1').id,
  groups: [{ name: '立杆班', children: [member('crew2')] }],
  workers: [member('crew2'), member('crew3')],
  contracts: [{ name: '配网工程', attachmentIds: ['a', 'b'] }],
  ...changes,
})
const jobOf = (account: string) => membershipOf(world, byAccount(world, account))

it('an approved company comes into being with its teams and their members', () => {
  const company = create('OUT_COMPANY_PERMIT', { name: '长风电力' })
  // The company does not exist yet, so the team refers to the id of the company's command. Only
  // the company is committed, and the team goes along with it.
  create('OUT_TEAM_PERMIT', team({ companyId: company, useCompanyCommandId: true }))
  commit('OUT_COMPANY_PERMIT', company)
  expect(commandsOf(world).find(each => each.id === company)!.viewMap).toMatchObject({
    teamNum: 1,
    personNum: 2,
  })
  const found = () => outsideCompaniesOf(world).find(each => each.name === '长风电力')
  expect(found()).toBeUndefined()
  decide(company, 1)
  const admitted = outsideTeamsOf(world).at(-1)!
  expect(admitted).toMatchObject({ companyId: found()!.id, companyName: '长风电力', pool: 'WORKING' })
  expect(jobOf('crew2')).toMatchObject({
    team: admitted,
    worker: { groupName: '立杆班', job: 'SAFETY_OFFICER' },
  })
  // crew3 belongs to no group and gets an empty group name; crew1 becomes manager through
  // leaderId.
  expect([jobOf('crew3')?.worker, jobOf('crew1')?.worker]).toMatchObject([
    { groupName: '', manager: false },
    { manager: true },
  ])
})

it('a returned company does not, and a team that is admitted again replaces the former one', () => {
  const company = create('OUT_COMPANY_PERMIT', { name: '长风电力' })
  commit('OUT_COMPANY_PERMIT', company)
  decide(company, 8)
  expect(outsideCompaniesOf(world).map(each => each.name)).not.toContain('长风电力')

  const [former] = outsideTeamsOf(world)
  const again = create('OUT_TEAM_PERMIT', team({ companyId: former!.companyId, originalId: former!.id }))
  commit('OUT_TEAM_PERMIT', again)
  // Handing in the form again must not retire the former team; that waits for the approval.
  expect(former!.pool).toBe('WORKING')
  decide(again, 1)
  expect([former!.pool, outsideTeamsOf(world).at(-1)!.pool]).toEqual(['RETIRED', 'WORKING'])
})
