import { refuse } from '../server/routes'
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

/** The whole plan behind an id of itself or of one of its days. */
export function wholeOf(world: World, id = ''): WholePlan {
  const { plans, days } = fieldworkOf(world)
  const wholeId = days.find(day => day.id === id)?.parentId ?? id
  return plans.find(plan => plan.id === wholeId) ?? refuse(404, '作业计划不存在')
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
