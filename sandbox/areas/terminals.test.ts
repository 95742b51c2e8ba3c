import { expect, it } from 'vitest'
import { findRoute, type Call } from '../server/routes'
import { createWorld } from '../world'
import { fieldworkOf } from '../world/fieldwork'
import './fieldwork'
import './terminals'

const now = Date.parse('2026-12-22T01:00:00Z')

it('a terminal that watches another site keeps a day from starting until it is freed there', () => {
  const world = createWorld(now)
  const { plans, days } = fieldworkOf(world)
  const day = days.find(each => each.state === 'NOT_STARTED')!
  const other = plans.find(each => each.id !== day.parentId)!
  other.state = 'WORKING'
  const person = world.people.find(each => each.id === day.directorId)!
  const ask = (method: string, path: string, query: Record<string, string>, body = {}) => {
    const call: Call = { method, path, query, body, headers: {}, person, world, now }
    return findRoute(method, path)!.answer(call)
  }
  const start = () => ask('POST', '/quv-pla/plans/planId/state/_start', { planId: day.id })
  const ball = { cameraId: 'X6', cameraName: '布控球', cameraType: '21' }
  const fixed = { cameraId: 'V551', cameraName: '变电站', cameraType: '55' }
  for (const planId of [day.id, other.id])
    ask('POST', '/quv-pla/app/plans/planId/cameras', { planId }, { cameras: [ball, fixed] })

  expect(start).toThrow('当前现场视频终端已被其他现场绑定')
  const repeated = ask('GET', '/quv-pla/plans/planId/repeatcameras', { planId: day.id })
  expect(repeated).toEqual([expect.objectContaining({ cameraId: 'X6', planId: other.id })])
  ask('POST', '/quv-pla/plans/planId/cameras/cameraId', { cameraId: 'AQM0006', type: '1', planId: other.id })
  start()
  expect(day.state).toBe('WORKING')
})
