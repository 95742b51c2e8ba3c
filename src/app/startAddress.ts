import { watch } from 'vue'
import { currentTab, openAddress, openInstead } from '@/platform/pages'

declare global {
  interface Window {
    openInstead?: typeof openInstead
  }
}

/** For building pages and for the sandbox: #pages/comm/about?x=1 opens on top once the app has signed in. */
export function openStartAddress(): void {
  window.openInstead = openInstead
  const address = window.location.hash.slice(1)
  if (!address) return
  const stop = watch(currentTab, tab => {
    if (!tab) return
    stop()
    void openAddress(undefined, address)
  })
}
