import { refuse, route } from '../server/routes'
import { fieldworkOf, wholeOf } from '../world/fieldwork'
import { alarmsOf, positionsOf, siteOf, type Site } from '../world/site'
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

// --- what the terminal of a site is told, and what it reports --------------------------------------------------------

const codes: Record<string, string> = {
  2010: '2010001 离开作业区;2010002 进入危险区;2010003 安全帽电量低',
  2011: '2011001 提示;2011002 一般;2011003 重要;2011004 紧急',
  2020: '2020001 危险区;2020002 作业区;2020003 基坑;2020004 铁塔;2020005 电杆;2020006 变压器;2020007 其他标志物',
}
const camera = '/quv-sync/camera'
route('GET', `${camera}/item/getByType`, ({ query }) =>
  (codes[query.type ?? ''] ?? '').split(';').map(entry => {
    const [code, label] = entry.split(' ')
    return { code, label }
  }),
)
route('GET', `${camera}/ticketStatus/_get`, ({ world, query }) => ({
  state: siteOf(world, query.ticketId).state,
}))
route('POST', `${camera}/send/margin`, ({ world, body }) => {
  const site = siteOf(world, String(body.ticketNo))
  const { cmd } = body
  if (cmd === 'workPause' || cmd === 'rework') site.state = cmd
  else if (cmd === 'locatUp' || cmd === 'locatDown') site.locates = cmd === 'locatUp'
  else if (cmd !== 'camReset' && cmd !== 'ancuoPlay') refuse(400, '终端不支持该指令')
  return { success: true }
})
route('GET', `${camera}/helmet_bind/_get`, ({ world, query }) => siteOf(world, query.ticketNo).helmets)
route('POST', `${camera}/send/helmet_bind`, ({ world, body }) => {
  siteOf(world, String(body.ticketNo)).helmets = (body.perDevs ?? []) as Site['helmets']
  return { success: true }
})
route('GET', `${camera}/rail_draw/_get`, ({ world, query }) => ({
  fences: siteOf(world, query.ticketNo).fences,
}))
route('POST', `${camera}/send/rail_draw`, ({ world, body, now }) => {
  const fences = (body.fences ?? []) as Site['fences']
  if (!fences.length || fences.some(fence => fence.railList.length < 3)) refuse(400, '围栏数据不完整')
  Object.assign(siteOf(world, String(body.ticketNo)), { fences, since: now })
  return { success: true }
})
route('GET', `${camera}/location/_get/ticketno`, ({ world, query, now }) =>
  positionsOf(world, query.ticketNo ?? '', now),
)
route('GET', `${camera}/location/_get/personid`, ({ world, query, now }) =>
  fieldworkOf(world)
    .days.flatMap(day => positionsOf(world, day.id, now))
    .find(position => position.perId === query.personId),
)
route('GET', `${camera}/alarm/_get`, ({ world, query, now }) => alarmsOf(world, query.ticketNo ?? '', now))
