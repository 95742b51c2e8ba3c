import { textScale } from '@/components/text/textScale'
import type { ChartOption } from './engine'

/** The app's tones; white can be read on each of them. */

export type ChartTone = 'good' | 'warn' | 'bad' | 'brand' | 'ink-3' | 'risk-5'
const colorOf = (tone: ChartTone) =>
  getComputedStyle(document.documentElement).getPropertyValue(`--${tone}`).trim()

interface Bars {
  name: string
  tone: ChartTone
  /** One for each name of the chart. */
  data: number[]
  /** Nothing is written on them. */
  silent?: boolean
}
interface BarOptions {
  /** What stands behind a figure. */
  unit?: string
  /** Figures below this are not written on their bar. */
  from?: number
}

const legend = { bottom: 0, itemWidth: 14, itemHeight: 10, itemGap: 12 }
const tooltip = {
  confine: true,
  // Long names take several lines.
  extraCssText: 'max-width: 17em; white-space: pre-line',
}

/** Long names take two lines of the same length, and no more: the table below tells them whole. */
export function axisName(name: string): string {
  const shown = name.length > 16 ? `${name.slice(0, 15)}…` : name
  // Figures and signs are half as wide.
  if (shown.replace(/[ -~]{2}/g, '字').length <= 8) return shown
  const half = Math.ceil(shown.length / 2)
  return `${shown.slice(0, half)}\n${shown.slice(half)}`
}

/** Bars that lie end to end, a line for each name, the first on top. */
export function stackedBars(
  names: string[],
  bars: Bars[],
  { unit = '', from = 1 }: BarOptions = {},
): ChartOption {
  return {
    // Large names of bars take a second line.
    grid: { left: 4, right: 16, top: 4, bottom: textScale() > 1 ? 62 : 32, containLabel: true },
    legend,
    tooltip: {
      ...tooltip,
      trigger: 'axis',
      axisPointer: { type: 'shadow' },
      valueFormatter: value => `${String(value || 0)}${unit}`,
    },
    xAxis: {
      type: 'value',
      max: unit === '%' ? 100 : undefined,
      minInterval: 1,
      axisLabel: { hideOverlap: true },
    },
    yAxis: {
      type: 'category',
      inverse: true,
      data: names,
      axisTick: { show: false },
      axisLabel: { formatter: axisName, interval: 0 },
    },
    series: bars.map(({ name, tone, data, silent }) => ({
      type: 'bar' as const,
      stack: 'all',
      name,
      data,
      color: colorOf(tone),
      barMaxWidth: 22,
      label: {
        show: !silent,
        color: '#fff',
        formatter: ({ value }) => (Number(value) >= from ? `${Number(value)}${unit}` : ''),
      },
      // A figure that is wider than its bar is put out of sight: a tap on the bar tells it.
      labelLayout: ({ rect, labelRect }) => (labelRect.width > rect.width ? { x: -100 } : {}),
    })),
  }
}
/** As high as its lines need. */
export const barsHeight = (lines: number): string => `${(Math.max(3, lines) * 34 + 64) * textScale()}px`

export interface Slice {
  name: string
  value: number
}
/** Servers tell counts as text too. */
export const counted = (slices: Slice[]): Slice[] =>
  slices.map(slice => ({ ...slice, value: Number(slice.value) || 0 }))
/** Parts of a whole mean nothing good or bad: none has the colour of a state. */
const partColors = ['#006fe6', '#057e79', '#7a4fc4', '#5a6575', '#a23b8a']

/** How a whole divides. */
export function pie(slices: Slice[], { ring = false } = {}): ChartOption {
  const parts = counted(slices)
  const whole = parts.reduce((sum, { value }) => sum + value, 0)
  const shown = parts.filter(({ value }) => value)
  const silent = { label: { show: false }, labelLine: { show: false } }
  return {
    tooltip: {
      ...tooltip,
      trigger: 'item',
      formatter: '{b}\n{c} 个\n{d}%',
    },
    series: [
      {
        type: 'pie',
        radius: ring ? ['30%', '46%'] : '46%',
        // A thin slice can still be tapped. Many of them would take room from the others, and all look alike.
        minAngle: shown.length > 5 ? 0 : 8,
        color: partColors,
        // Names of many small slices would write over each other: a tap tells them.
        data: shown.map(slice => (slice.value < whole * 0.03 ? { ...slice, ...silent } : slice)),
        label: {
          formatter: ring ? '{b}\n{d}%' : '{b}\n{c}个 {d}%',
          alignTo: 'edge',
          edgeDistance: 0,
        },
        labelLine: { length: 10, length2: 4 },
      },
    ],
  }
}
