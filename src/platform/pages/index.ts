// What a page is made with. `usePage()`, called in `setup`, gives its handle: it opens other pages and gets their answers,
// and its timers and listeners end with the page. Handlers as `onShow` also work in a tab's `<Pane>`. The second of two
// hasty taps never reaches what the first one has brought up (`hastyTaps.ts`).

export { queryJson } from './address'
export { usePageOver, usePageScroller } from './frame'
export {
  onBack,
  onHide,
  onLoad,
  onPullDown,
  onShow,
  onTitleButton,
  onUnload,
  useEvents,
  useLayer,
  usePage,
  usePageScope,
  type PageHandle,
} from './handle'
export { default as PageFooter } from './PageFooter.vue'
export { default as PageStack } from './PageStack.vue'
export { default as Pane } from './Pane.vue'
export {
  back,
  currentTab,
  isAtRest,
  isUncovered,
  openAddress,
  openInstead,
  restartAt,
  setForeground,
  setTabBadge,
  startPages,
  switchTab,
  tabBadges,
  topPage,
} from './stack'
export type { PageEntry, PagePath, TitleButton } from './types'

import type { PageHandle } from './handle'
import { open } from './stack'

/** For what lies over all pages; a page uses its handle. */
export const openPage = open as PageHandle['open']
