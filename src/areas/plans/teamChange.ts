import { wholeIdOf } from '@/common/businessServiceZQ/plans'
import { getPlanInfo, getPlanState, getPlanWorkers } from '@/common/businessServiceZQ/queries'
import { same } from '@/common/code'
import { get, post, withQuery } from '@/common/httpServiceZQ'
import { done, together, type Result } from '@/common/result'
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

/** Whoever hands a plan over may change nothing in it any more: the workers go first, and a lost answer is looked for. */
export function teamSender() {
  let tried = ''
  return async ({ planId, before, director, workers }: TeamChange): Promise<Result<unknown>> => {
    const query = { planId, _method: 'put' }
    const wanted = JSON.stringify([director.id, workers])
    async function hasArrived() {
      if (same(director.id, before.director.id)) return false
      const plan = await getPlanInfo(planId)
      return plan.success && same(plan.data.directorId, director.id)
    }
    if (tried === wanted && (await hasArrived())) return done()
    const members = await post(withQuery('/quv-pla/plans/planId/workers', query), {
      workers: workers.map(({ id }) => ({ personId: id })),
    })
    if (!members.success) return members
    tried = wanted
    const reply = await post(withQuery('/quv-pla/plans/planId/_director', query), {
      declareGroupId: director.groupId,
      directorId: director.id,
    })
    return reply.success || !(await hasArrived()) ? reply : done()
  }
}
