import { same, type CodeLike } from '@/common/code'
import { get, post, withQuery } from '@/common/httpServiceZQ'
import { reached } from '@/common/operation'
import { listOf, type Result } from '@/common/result'

export interface PlanCamera {
  id?: string
  planId?: string
  cameraId?: string
  cameraName?: string
  /** "21" control ball, "25" helmet terminal, "55" fixed camera, "28" digital terminal */
  cameraType?: CodeLike
  sipCode?: string
  dataSource?: string
}
export const getPlanCamera = (planId: string): Promise<Result<PlanCamera[]>> =>
  get<PlanCamera[]>(withQuery('/quv-pla/plans/planId/cameras', { planId }), { noErrorMessage: '1' }).then(
    listOf,
  )
export const getRepeatcameras = (planId: string): Promise<Result<PlanCamera[]>> =>
  get<PlanCamera[]>(withQuery('/quv-pla/plans/planId/repeatcameras', { planId })).then(listOf)
const bindCameras = (planId: CodeLike, cameras: PlanCamera[]): Promise<Result<unknown>> =>
  post(withQuery('/quv-pla/app/plans/planId/cameras', { planId }), { cameras })
/** `type` 1 stands for a scanned code in place of the camera's id. */
const unbindCamera = (planId: CodeLike, cameraId: CodeLike, type: 0 | 1 = 0): Promise<Result<unknown>> =>
  post(withQuery('/quv-pla/plans/planId/cameras/cameraId', { cameraId, planId, type, _method: 'delete' }))

const isBound = (all: PlanCamera[], cameraId: CodeLike) => all.some(each => same(each.cameraId, cameraId))

const onPlan = (planId: string, isReached: (all: PlanCamera[]) => boolean) =>
  reached(() => getPlanCamera(planId), isReached)
/** Actions that bind devices to a plan, or take one off it. */
export const binding = (planId: string, cameras: PlanCamera[]) => ({
  send: () => bindCameras(planId, cameras),
  ...onPlan(planId, all => cameras.every(({ cameraId }) => isBound(all, cameraId))),
  done: '绑定成功',
})
export const unbinding = (planId: string, cameraId: CodeLike, scanned?: string) => ({
  send: () => unbindCamera(planId, scanned ?? cameraId, scanned ? 1 : 0),
  ...onPlan(planId, all => !isBound(all, cameraId)),
  done: '解绑成功',
})

/** Worn by a person, and bound to that person instead of a plan. */
export const isWearable = (cameraType: CodeLike): boolean => ['25', '26'].some(type => same(type, cameraType))
