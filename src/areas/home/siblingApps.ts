import type { MenuItem } from '@/common/businessServiceZQ/menu'

/** The company's other apps. */
export const siblingApps: MenuItem[] = [
  { text: 'Velmar应急', url: 'DPQ', menuStr: 'dpq', image: 'bolt' },
  { text: 'Velmar调度', url: 'LWT', menuStr: 'ltw', image: 'share' },
]
