/*
 * Runs one entry of each of two queues through its road's prepare step, with the coordinate
 * conversion and the network replaced by stubs. The same entry is prepared three times, first
 * without a converter that answers, so the test also covers what a retry finds.
 */
import { expect, it, vi } from 'vitest'
import type { Entry } from '@/common/locationSaveHelper/queue'

/**
 * Hoisted along with the mock factories, so the converter's stub can read it; the test switches
 * the answer between attempts.
 */
const service = vi.hoisted(() => ({ answers: true }))
vi.mock('@/common/util/mapService', () => ({
  convertCoord: async ([longitude, latitude]: [number, number]) =>
    service.answers ? [longitude + 1, latitude + 1] : undefined,
}))
vi.mock('@/platform/http', () => ({
  send: async () => ({ answered: true, status: 200, headers: {}, body: [] }),
}))
const { stageRoad } = await import('@/areas/teamControl/stageRoad')
const { inspectionRoad } = await import('./inspectionRoad')
const roads = { stage: stageRoad, inspection: inspectionRoad }

const records = {
  stage: { id: '1', planId: '1', tabCurrentIndex: 0 },
  inspection: { problems: [], violations: [], sourceIndex: 1, signCoordinate: '112,28' },
}

it.each(['stage', 'inspection'] as const)(
  'brings the place of a %s into the system of the servers when it is sent',
  async name => {
    const entry = {
      ...records[name],
      queueId: '1',
      info: {},
      imageList: [],
      coordinate: '112,28',
      system: 'GCJ-02',
    } as unknown as Entry<'stage'> & Entry<'inspection'>
    const keep = vi.fn(async () => undefined)
    const prepare = () => roads[name].prepare(entry, keep)
    service.answers = false
    expect(await prepare()).toMatchObject({ success: false, why: 'unanswered' })
    service.answers = true
    // Each number goes up by one, so 112,28 becomes 113,29. An inspection also has its sign-in
    // coordinate converted.
    const body = { coordinate: '113,29', ...(name === 'inspection' && { signCoordinate: '113,29' }) }
    expect(await prepare()).toMatchObject({ success: true, data: { body } })
    // An attempt whose answer was lost is followed by another one.
    const again = await prepare()
    // Still 113,29 and not 114,30: a retry must not convert a converted place again.
    expect(again).toMatchObject({ success: true, data: { body } })
    expect(again.success && again.data.body).not.toHaveProperty('system')
  },
)
