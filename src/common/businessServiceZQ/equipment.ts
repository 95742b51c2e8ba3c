import { same, type CodeLike } from '@/common/code'
import { get, post, withQuery } from '@/common/httpServiceZQ'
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
export const bindCameras = (planId: CodeLike, cameras: PlanCamera[]): Promise<Result<unknown>> =>
  post(withQuery('/quv-pla/app/plans/planId/cameras', { planId }), { cameras })
/** `type` 1 stands for a scanned code in place of the camera's id. */
export const unbindCamera = (
  planId: CodeLike,
  cameraId: CodeLike,
  type: 0 | 1 = 0,
): Promise<Result<unknown>> =>
  post(withQuery('/quv-pla/plans/planId/cameras/cameraId', { cameraId, planId, type, _method: 'delete' }))

/** Worn by a person, and bound to that person instead of a plan. */
export const isWearable = (cameraType: CodeLike): boolean => ['25', '26'].some(type => same(type, cameraType))

export const getEquips = (
  planId: string,
): Promise<Result<{ code?: CodeLike; result?: Record<string, unknown>[] }>> =>
  get(`/quv-gis/gis/plan/equips/${encodeURIComponent(planId)}`, {}, { loading: true })
