import { unlessDone, wholeIdOf } from '@/common/businessServiceZQ/plans'
import { getPlanInfo, getPlanState, getPlanWorkers } from '@/common/businessServiceZQ/queries'
import { haveSame, same } from '@/common/code'
import { get, post, withQuery, type RequestData } from '@/common/httpServiceZQ'
import { done, says, together, type Result } from '@/common/result'
import type { PickedPerson } from '@/components/pickers/people'
import { groupOf } from './form/load'
import type { Named } from './form/record'

interface Director extends Named {
  groupId: string
  specialities: string[]
}

/** Who works on a published plan, as it is and as it shall be. */
export interface TeamChange {
  planId: string
  wholeId: string
  before: { director: Director; workers: Named[] }
  director: Director
  workers: Named[]
}

export async function loadTeam(planId: string): Promise<Result<TeamChange>> {
  const reply = await together(getPlanState(planId), getPlanWorkers(planId))
  if (!reply.success) return reply
  const [plan, members] = reply.data
  const { directorId = '', directorName = '', groupId = '' } = plan
  const person = await get<{ specialities?: string[] } | undefined>(
    withQuery('/quv-otp/persons/personId', { personId: directorId }),
  )
  if (!person.success) return person
  const director = {
    id: directorId,
    name: directorName,
    groupId,
    specialities: person.data?.specialities ?? [],
  }
  const workers = members.map(({ personId, personName }) => ({ id: personId, name: personName }))
  return done({ planId, wholeId: wholeIdOf(plan), before: { director, workers }, director, workers })
}

export const directorOf = (person: PickedPerson): Director => ({
  id: person.id,
  name: person.name,
  groupId: groupOf(person).id,
  specialities: person.specialities ?? [],
})

/** Whether the new director may direct all that the former one could be asked for. */
export const isOfSameKind = ({ before, director }: TeamChange): boolean =>
  same(director.id, before.director.id) ||
  director.specialities.every(code => before.director.specialities.includes(code))

const idsOf = (people: Named[]) => people.map(({ id }) => id)

/** Whether these persons work on the plan; nothing when it can't be asked. */
const haveWorkers = async ({ planId, workers }: TeamChange) =>
  says(await getPlanWorkers(planId), all =>
    haveSame(
      all.map(({ personId }) => personId),
      idsOf(workers),
    ),
  )
export async function isTeamChanged(team: TeamChange): Promise<boolean | undefined> {
  const plan = await getPlanInfo(team.planId)
  const isHandedOver = says(plan, ({ directorId }) => same(directorId, team.director.id))
  return isHandedOver && haveWorkers(team)
}

/** Whoever hands a plan over may change nothing in it any more: the workers go first. */
export async function changeTeam(team: TeamChange): Promise<Result<unknown>> {
  const { planId, director, workers } = team
  const put = (path: string, body: RequestData) => post(withQuery(path, { planId, _method: 'put' }), body)
  const members = await unlessDone(
    () => put('/quv-pla/plans/planId/workers', { workers: idsOf(workers).map(personId => ({ personId })) }),
    () => haveWorkers(team),
  )
  if (!members.success) return members
  return put('/quv-pla/plans/planId/_director', {
    declareGroupId: director.groupId,
    directorId: director.id,
  })
}
