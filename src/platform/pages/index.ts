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

import type { PageHandle } from './handle'
import { open } from './stack'

/** For what lies over all pages; a page uses its handle. */
export const openPage = open as PageHandle['open']
