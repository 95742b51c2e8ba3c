import type { World } from '.'
import { fieldworkOf, type WholePlan } from './fieldwork'

/** A camera or terminal that is bound to a plan. */
export interface Terminal {
  cameraId: string
  cameraName: string
  cameraType: string
  sipCode?: string
  dataSource?: string
  planId: string
}

export const terminalsOf = (plan: WholePlan): Terminal[] => (plan.cameras ??= []) as Terminal[]

/** Terminals of this plan that watch another site at the moment. Fixed cameras can serve several sites. */
export function boundElsewhere(world: World, plan: WholePlan): Terminal[] {
  const own = terminalsOf(plan).map(terminal => terminal.cameraId)
  return fieldworkOf(world)
    .plans.filter(other => other !== plan && other.state === 'WORKING')
    .flatMap(terminalsOf)
    .filter(({ cameraId, cameraType }) => own.includes(cameraId) && String(cameraType) !== '55')
}

/** Whether somebody can see the site, by this kind of device. */
export const hasTerminal = (plan: WholePlan, type = ''): boolean =>
  terminalsOf(plan).some(({ cameraType }) => !type || String(cameraType) === type)
export const needsTerminal = ({ riskLevel }: WholePlan): boolean => Number(riskLevel) < 4
