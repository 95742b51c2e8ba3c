import {
  GaugeChart,
  LineChart,
  PieChart,
  type GaugeSeriesOption,
  type LineSeriesOption,
  type PieSeriesOption,
} from 'echarts/charts'
import {
  DataZoomSliderComponent,
  GridComponent,
  type DataZoomComponentOption,
  type GridComponentOption,
} from 'echarts/components'
import { init, use, type ComposeOption } from 'echarts/core'
import { CanvasRenderer } from 'echarts/renderers'

// Only the parts in use. Another kind of chart is one more name here and in the type below.
use([LineChart, PieChart, GaugeChart, GridComponent, DataZoomSliderComponent, CanvasRenderer])

export type ChartOption = ComposeOption<
  LineSeriesOption | PieSeriesOption | GaugeSeriesOption | GridComponentOption | DataZoomComponentOption
>

export { init }
