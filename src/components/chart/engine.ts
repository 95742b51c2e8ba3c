/*
 * Registers the parts of echarts that the app draws with and makes chart instances whose text
 * follows textScale. Registering happens once, on import, and so comes before any call of chartIn.
 * ChartOption is put together from the option types of the same parts, so both lists have to grow
 * together.
 */
import {
  BarChart,
  GaugeChart,
  LineChart,
  PieChart,
  type BarSeriesOption,
  type GaugeSeriesOption,
  type LineSeriesOption,
  type PieSeriesOption,
} from 'echarts/charts'
import {
  DataZoomSliderComponent,
  GridComponent,
  LegendComponent,
  TooltipComponent,
  type DataZoomComponentOption,
  type GridComponentOption,
  type LegendComponentOption,
  type TooltipComponentOption,
} from 'echarts/components'
import { init, use, type ComposeOption } from 'echarts/core'
import { LabelLayout } from 'echarts/features'
import { CanvasRenderer } from 'echarts/renderers'
import { textScale } from '@/components/text/textScale'

// Only the parts in use. Another kind of chart is one more name here and in the type below.
use([BarChart, GaugeChart, LineChart, PieChart])
// LabelLayout makes the labelLayout function in stackedBars work, which moves labels wider than
// their bar out of sight. CanvasRenderer is what draws; echarts/core brings no renderer of its
// own.
use([DataZoomSliderComponent, GridComponent, LegendComponent, TooltipComponent, LabelLayout, CanvasRenderer])

export type ChartOption = ComposeOption<
  | BarSeriesOption
  | GaugeSeriesOption
  | LineSeriesOption
  | PieSeriesOption
  | DataZoomComponentOption
  | GridComponentOption
  | LegendComponentOption
  | TooltipComponentOption
>

/** Its text is as large as the phone's letters make it. */
export function chartIn(box: HTMLElement) {
  // Read once for each chart: one that exists keeps its size if the scale changes later.
  const scale = textScale()
  // With a scale of 1.5, sized(12, 14) gives 18 and 21. A missing line height stays undefined
  // instead of becoming NaN.
  const sized = (fontSize: number, lineHeight?: number) => ({
    fontSize: fontSize * scale,
    lineHeight: lineHeight && lineHeight * scale,
  })
  // The second argument is a theme, so these sizes are defaults that an option set later can
  // override.
  return init(box, {
    textStyle: sized(12),
    categoryAxis: { axisLabel: sized(12, 14) },
    valueAxis: { axisLabel: sized(12) },
    timeAxis: { axisLabel: sized(12) },
    legend: { textStyle: sized(12) },
    tooltip: { textStyle: sized(13) },
    pie: { label: { ...sized(12, 15), overflow: 'break' } },
  })
}
