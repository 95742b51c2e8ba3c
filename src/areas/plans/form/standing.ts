import { get, withQuery } from '@/common/httpServiceZQ'
import { within } from '@/platform/patience'
import type { Named } from './record'

/** How somebody stands, and for people from outside their team and company. */
interface Standing {
  person?: { discriminator?: string; pool?: string }
  team?: { pool?: string }
  companyWorker?: { state?: string }
}

function isBarred({ person, team, companyWorker }: Standing): boolean {
  const { discriminator = 'MAIN_PERSON', pool } = person ?? {}
  const outside = discriminator === 'MAIN_PERSON' ? [] : [team?.pool, companyWorker?.state]
  return [pool, ...outside].some(each => !!each && each !== 'WORKING')
}

/** Who of these may no longer work. What isn't told within a few seconds stops nobody. */
export async function barredAmong(people: Named[]): Promise<Named[]> {
  const path = '/quv-otp/extra/full_worker_persons/personId'
  const standings = await Promise.all(
    people.map(({ id }) =>
      within(4000, get<Standing | null>(withQuery(path, { personId: id }), {}, { quiet: true }), undefined),
    ),
  )
  return people.filter((_, at) => {
    const reply = standings[at]
    return reply?.success && !!reply.data && isBarred(reply.data)
  })
}
