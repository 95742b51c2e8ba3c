import { refuse, route, type Json } from '../server/routes'
import { wholeOf } from '../world/fieldwork'
import { boundElsewhere, terminalsOf, type Terminal } from '../world/terminals'
import { byId } from './devices'
import { note } from './workflow'

route('GET', '/quv-pla/plans/planId/cameras', ({ world, query }) => terminalsOf(wholeOf(world, query.planId)))
route('GET', '/quv-pla/plans/planId/repeatcameras', ({ world, query }) =>
  boundElsewhere(world, wholeOf(world, query.planId)).map(terminal => ({ ...terminal, type: '1' })),
)
route('POST', '/quv-pla/app/plans/planId/cameras', call => {
  const { world, query, body } = call
  const whole = wholeOf(world, query.planId)
  const bound = terminalsOf(whole)
  for (const camera of (body.cameras ?? []) as Terminal[])
    if (bound.some(each => each.cameraId === camera.cameraId)) refuse(400, `${camera.cameraName}已绑定该作业`)
    else bound.push({ ...camera, planId: query.planId! })
  note(call, whole.id, 'PlanCamerasAdd')
  return { success: true, message: '绑定成功' }
})
route('POST', '/quv-pla/plans/planId/cameras/cameraId', call => {
  const { world, query } = call
  const whole = wholeOf(world, query.planId)
  // What was scanned from the terminal itself is its code.
  const id = query.type === '1' ? byId(call, query.cameraId ?? '')?.deviceId : query.cameraId
  const bound = terminalsOf(whole)
  const at = bound.findIndex(each => each.cameraId === id)
  if (at < 0) refuse(400, '该设备未绑定此作业')
  bound.splice(at, 1)
  note(call, whole.id, 'PlanCameraRemove')
  return { success: true, message: '解绑成功' }
})

// --- digital terminals take orders -----------------------------------------------------------------------------------

route('GET', '/quv-sync/camera/ticketStatus/_get', ({ world, query }) => ({
  state: world.part('orders', () => ({}) as Json)[query.ticketId ?? ''] ?? 'rework',
}))
route('POST', '/quv-sync/camera/send/margin', ({ world, body }) => {
  world.part('orders', () => ({}) as Json)[String(body.ticketNo)] = body.cmd
  return { success: true }
})
