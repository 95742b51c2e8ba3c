import { expect, it } from 'vitest'
import { batteryChart } from './battery'

const at = (time: string) => new Date(`2026-12-20T${time}`).getTime()

it.each([
  ['14:30', 58.33, 78.33],
  ['00:10', 0, 20],
  // The day ends there.
  ['23:05', 95.83, 100],
])('opens on the hour of the first report, %s', (time, start, end) => {
  const { dataZoom } = batteryChart('2026-12-20', [[at(time), 80]]) as { dataZoom: object[] }
  expect(dataZoom[0]).toMatchObject({ start: expect.closeTo(start, 1), end: expect.closeTo(end, 1) })
})
