import type { MenuItem } from '@/common/businessServiceZQ/menu'

/** Ways into the module of the safety tools. */
export const tiles = (color: string, ...items: [text: string, image: string, url: string][]): MenuItem[] =>
  items.map(([text, image, url]) => ({ text, image, url: `/pages/into/wmq/${url}`, menuStr: '', color }))
