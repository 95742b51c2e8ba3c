import { askDeviceServer } from '@/common/deviceHttpService'
import { formatDate, parseDate } from '@/common/public/dates'
import { done, type Result } from '@/common/result'
import type { ChartOption } from '@/components/chart/engine'

/** A moment, and the charge in percent. */
type ChargePoint = [time: number, charge: number]

/** The charge of one day, at most 150 reports. */
export async function getBatteryHistory(uuid: string, day: string): Promise<Result<ChargePoint[]>> {
  const reply = await askDeviceServer<{ records?: { createTime: string; electricity: number }[] }>(
    true,
    '/cap/safeCapTrajectory/list',
    {
      uuid,
      isOnline: 1,
      startTime: `${day} 00:00:00`,
      endTime: `${day} 23:59:59`,
      pageSize: 150,
      column: 'createTime',
      order: 'asc',
      field: 'createTime',
    },
    'GET',
  )
  if (!reply.success) return reply
  const { records = [] } = reply.data.result ?? {}
  return done(records.map(each => [parseDate(each.createTime).getTime(), each.electricity]))
}

/** The day ends at 24:00, as it begins. */
const clock = (time: number) => formatDate(new Date(time), 'HH:mm').replace(/^00/, '24')

/** A fifth of the day is seen, from the hour of the first report on. */
export function batteryChart(day: string, points: ChargePoint[]): ChartOption {
  const start = points[0] ? (new Date(points[0][0]).getHours() / 24) * 100 : 0
  return {
    grid: { top: 20, left: 40, right: 20, bottom: 80 },
    xAxis: {
      type: 'time',
      min: `${day} 00:00:00`,
      max: `${day} 23:59:59`,
      axisLabel: { formatter: clock, hideOverlap: true },
    },
    yAxis: { type: 'value', min: 0, max: 100 },
    // A window that reached beyond the day would be moved back.
    dataZoom: [
      { type: 'slider', start, end: Math.min(start + 20, 100), height: 32, bottom: 12, showDetail: false },
    ],
    series: [{ type: 'line', smooth: true, showSymbol: false, color: '#007DFE', data: points }],
  }
}
