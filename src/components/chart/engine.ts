import { LineChart, type LineSeriesOption } from 'echarts/charts'
import {
  DataZoomSliderComponent,
  GridComponent,
  type DataZoomComponentOption,
  type GridComponentOption,
} from 'echarts/components'
import { init, use, type ComposeOption } from 'echarts/core'
import { CanvasRenderer } from 'echarts/renderers'

// Only the parts in use. Another kind of chart is one more name here and in the type below.
use([LineChart, GridComponent, DataZoomSliderComponent, CanvasRenderer])

export type ChartOption = ComposeOption<LineSeriesOption | GridComponentOption | DataZoomComponentOption>

export { init }
