import { getZQCheckItem, getZQSpecialitie } from '@/common/businessServiceZQ/dictionary'
import type { CodeLike } from '@/common/code'
import { get, withQuery } from '@/common/httpServiceZQ'
import { done, listOf, type Result } from '@/common/result'
import { personInfo } from '@/common/session'

export interface OwnContract {
  teamId: string
  name: string
  attachmentId?: string
  beginDate?: string
  endDate?: string
}
export interface OwnTeam {
  id: string
  name: string
  leaderName?: string
  groupCount?: number
  specialities?: string[]
  companyName?: string
  ownerOrganizationPathName?: string
  supervisionCompanyName?: string
  subOrganizationPathName?: string
  pool?: string
  checkItems?: string[]
  currentDeducted?: number
  illegalCount?: number
  workerCount?: number
  contracts: OwnContract[]
}
export interface OwnGroup {
  id: string
  name: string
  monitorPersonName?: string
  specialities?: string[]
}

const ask = async <R>(path: string, query: Record<string, string>): Promise<Result<R[]>> =>
  listOf(await get<R[] | undefined>(withQuery(`/quv-otp/${path}`, query)))

export const specialityText = ({ specialities = [] }: { specialities?: CodeLike[] }): string =>
  specialities.map(getZQSpecialitie).join()
export const stateText = ({ checkItems = [] }: OwnTeam): string => checkItems.map(getZQCheckItem).join()

/** The teams that the user leads, or else belongs to, with their contracts. */
export async function getOwnTeams(): Promise<Result<OwnTeam[]>> {
  const id = personInfo()?.id ?? ''
  const led = await ask<OwnTeam>('extra/out_team_leaders/leaderId/out_teams', { leaderId: id })
  const teams =
    led.success && !led.data.length
      ? await ask<OwnTeam>('extra/out_persons/personId/out_teams', { personId: id })
      : led
  if (!teams.success) return teams
  const contracts = await Promise.all(
    teams.data.map(team => ask<OwnContract>('out_teams/teamId/contracts', { teamId: team.id })),
  )
  return done(
    teams.data.map((team, at) => {
      const own = contracts[at]!
      return { ...team, contracts: own.success ? own.data : [] }
    }),
  )
}

export const getOwnGroups = (teamId: string): Promise<Result<OwnGroup[]>> =>
  ask('extra/out_teams/teamId/out_groups', { teamId })
