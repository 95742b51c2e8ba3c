import { getPlanInfo, getPlanWorkers } from '@/common/businessServiceZQ/queries'
import { haveSame, same } from '@/common/code'
import { done, together, type Result } from '@/common/result'
import { queryJson } from '@/platform/pages'
import { getHelmets, type HelmetBinding } from './calls'

/** A member of the team, and the helmet that the server knows of. */
export interface Member extends HelmetBinding {
  stored: string
}

/** The end of a helmet's code is what stands on it. */
export const shortCode = (devCode: string): string => devCode.slice(-6)

/** The code of a helmet from its QR text; nothing for anything else. */
export function helmetIn(text: string): string | undefined {
  const { devType, devCode } = queryJson<{ devType?: string; devCode?: string }>(text) ?? {}
  return devType === 'helmet' ? devCode : undefined
}

/** The helmet changes over from whoever had it. */
export const withHelmet = (team: Member[], perId: string, devCode: string): Member[] =>
  team.map(each => {
    if (same(each.perId, perId)) return { ...each, devCode }
    return each.devCode === devCode ? { ...each, devCode: '' } : each
  })

/** Whether exactly these persons wear exactly these helmets. */
export function areWorn(stored: HelmetBinding[], wanted: HelmetBinding[]): boolean {
  const text = ({ perId, devCode }: HelmetBinding) => `${perId} ${devCode}`
  return haveSame(stored.filter(({ devCode }) => devCode).map(text), wanted.map(text))
}

/** What the server knows of now. A change that was not sent yet stays, and takes its helmet from whoever got it since. */
export const withStored = (team: Member[], bindings: HelmetBinding[]): Member[] => {
  const now = team.map(member => {
    const stored = bindings.findLast(each => same(each.perId, member.perId))?.devCode ?? ''
    return { ...member, stored, devCode: member.devCode === member.stored ? stored : member.devCode }
  })
  const scanned = now.filter(({ devCode, stored }) => devCode && devCode !== stored)
  return scanned.reduce((all, { perId, devCode }) => withHelmet(all, perId, devCode), now)
}

/** The director first, then the workers. */
export async function getTeam(planId: string): Promise<Result<Member[]>> {
  const reply = await together(getPlanInfo(planId), getPlanWorkers(planId), getHelmets(planId))
  if (!reply.success) return reply
  const [{ directorId = '', directorName = '' }, workers, bindings] = reply.data
  const others = workers.filter(worker => !same(worker.personId, directorId))
  const team = [{ personId: directorId, personName: directorName }, ...others].map(
    ({ personId, personName }): Member => ({ perId: personId, perName: personName, devCode: '', stored: '' }),
  )
  return done(withStored(team, bindings))
}
