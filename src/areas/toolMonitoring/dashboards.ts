import { isOwnStaff } from '@/common/businessServiceZQ/menuTable'

const pages = [
  { text: '首页', image: 'chart', opens: 'pages/into/listMan/listMan' },
  { text: '试验监控', image: 'shiyangl', opens: 'pages/into/taskPaln/taskPaln' },
  { text: '安器具监控', image: 'zygk', opens: 'pages/into/aqjAllocate/aqjAllocate' },
  { text: '质量寿命监控', image: 'message', opens: 'pages/into/productAnalysis/newProduct' },
] as const
/** What people see of the tools of the whole province: contractors have their own home of it alone. */
export const dashboards = () => (isOwnStaff() ? pages : pages.slice(0, 1))
