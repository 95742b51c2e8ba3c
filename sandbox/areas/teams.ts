import { refuse, route } from '../server/routes'
import { admission } from '../world/personRecords'
import { enter, outsideTeamsOf } from '../world/teams'
import { draft, type Row } from '../world/workflow'
import { pageOf, personOf } from './people'
import { submit } from './workflow'

route('GET', '/quv-otp/teams/teamId', ({ world, query }) => {
  return outsideTeamsOf(world).find(each => each.id === query.teamId) ?? refuse(404, '队伍不存在')
})

route('GET', '/quv-otp/extra_team_select/teams/_query/code', ({ world, query }) => {
  const found = outsideTeamsOf(world).filter(
    team =>
      String(team.companyName).includes(query.companyName ?? '') &&
      String(team.name).includes(query.name ?? ''),
  )
  return pageOf(
    found.map(team => ({ team })),
    query,
  )
})
route(
  'GET',
  '/quv-otp/teams/teamId/groups',
  ({ world, query }) => outsideTeamsOf(world).find(each => each.id === query.teamId)?.groups,
)

/** Who works already changes teams at once; everybody else is admitted first. */
route('POST', '/quv-otp/team_workers/_batch', ({ world, body, person, now }) => {
  const team = outsideTeamsOf(world).find(each => each.id === body.teamId) ?? refuse(404, '队伍不存在')
  for (const { personId, ...more } of body.items as Row[]) {
    const member = personOf(world, String(personId))
    if (member.pool === 'WORKING') enter(member, team, { ...more, groupId: body.groupId })
    else {
      const form = admission(world, member, team, { ...more, groupId: body.groupId })
      submit(world, draft(world, 'OUT_WORKER_PERMIT', form, {}, person.id, now), now)
    }
  }
  return { success: true, message: '操作成功' }
})
route('POST', '/quv-otp/team_workers/_batch/_delete', ({ world, body }) => {
  const ids = body.workerIds as string[]
  const leaving = world.people.filter(person => ids.includes(`W${person.id.slice(1)}`) && person.team)
  if (!leaving.length) refuse(404, '队伍人员不存在')
  for (const person of leaving) Object.assign(person, { team: undefined, pool: 'FREELY' })
  return { success: true, message: '操作成功' }
})
