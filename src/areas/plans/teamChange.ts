/*
 * Loads the team of a published plan and sends a new director and new workers for it. loadTeam
 * keeps the present team twice, as before for comparison and as the values to be edited; teamOf
 * reduces the edited values to what changingTeam sends. That operation writes in two requests, so
 * a failure can leave the workers changed and the director not. traces and hasNewWorkers read the
 * server's state to tell what was taken.
 */
import { wholeIdOf } from '@/common/businessServiceZQ/plans'
import { getPlanInfo, getPlanState, getPlanWorkers } from '@/common/businessServiceZQ/queries'
import { haveSame, same } from '@/common/code'
import { get, post, withQuery, type RequestData } from '@/common/httpServiceZQ'
import { valued, type Operation } from '@/common/operation'
import { done, refusalIn, together, type Result } from '@/common/result'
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
  // The director's id comes from the plan, so this request can't join the two above.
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
  // Both halves share the same objects. An edit has to replace director or workers as a whole,
  // because changing them in place would change before as well, and the comparisons would see no
  // difference.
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

const haveWorkers = (workers: { personId: string }[], ids: string[]) =>
  haveSame(
    workers.map(({ personId }) => personId),
    ids,
  )

/** Whoever hands a plan over may change nothing in it any more: the workers go first. */
export const changingTeam: Operation<{ planId: string; director: Director; workers: string[] }> = {
  async send({ planId, director, workers }) {
    // Sent as a post that names the put in its query.
    const put = async (path: string, body: RequestData) =>
      refusalIn(await post(withQuery(path, { planId, _method: 'put' }), body))
    const members = await put('/quv-pla/plans/planId/workers', {
      workers: workers.map(personId => ({ personId })),
    })
    // A refusal here isn't final: if the workers read back match the wanted ones, the director is
    // sent all the same. If they differ or can't be read, the first refusal is returned and the
    // director stays untouched.
    if (!members.success) {
      const known = await getPlanWorkers(planId)
      // A refusal can be meant for the second copy.
      if (!known.success || !haveWorkers(known.data, workers)) return members
    }
    return put('/quv-pla/plans/planId/_director', {
      declareGroupId: director.groupId,
      directorId: director.id,
    })
  },
  before: () => [],
  // Both halves must be there, the director in the plan and the workers in their list. New workers
  // alone, after a failed second request, don't count.
  traces: async ({ planId, director, workers }) =>
    valued(
      await together(getPlanInfo(planId), getPlanWorkers(planId)),
      ([plan, all]) => same(plan.directorId, director.id) && haveWorkers(all, workers),
    ),
}
/** After a refusal: whether the new workers were taken all the same. */
export async function hasNewWorkers({ planId, before, workers }: TeamChange): Promise<boolean> {
  const ids = workers.map(({ id }) => id)
  const isNew = !haveSame(
    ids,
    before.workers.map(({ id }) => id),
  )
  // Unchanged workers aren't looked up, since finding them would prove nothing. A failed lookup
  // counts as not taken.
  const known = isNew && (await getPlanWorkers(planId, { quiet: true }))
  return !!known && known.success && haveWorkers(known.data, ids)
}
export const teamOf = ({ planId, director, workers }: TeamChange) =>
  done({ planId, director, workers: workers.map(({ id }) => id) })
