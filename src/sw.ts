import { clientsClaim } from 'workbox-core'
import {
  addPlugins,
  cleanupOutdatedCaches,
  createHandlerBoundToURL,
  precacheAndRoute,
  type PrecacheEntry,
} from 'workbox-precaching'
import { NavigationRoute, registerRoute } from 'workbox-routing'
import { serverPaths } from '../sandbox/server/paths'

// The service worker: it keeps a copy of the app for days without a network, and starts the app from there.

declare const self: { __WB_MANIFEST: PrecacheEntry[]; skipWaiting: () => void } & typeof globalThis

const files = self.__WB_MANIFEST
const names = new Set(files.map(({ url }) => `/${url}`))

/** A cache on the way, or a server to which the release is still being copied, may give the former page. */
addPlugins([
  {
    async fetchDidSucceed({ event, request, response }) {
      if (event?.type !== 'install' || !request.url.endsWith('/index.html')) return response
      // Gateways may write into the page, and leave out its quotes.
      const start = (await response.clone().text()).match(/\/assets\/index-[\w-]+\.\w+/g)
      if (!start?.every(name => names.has(name))) throw new Error('a page of another release')
      return response
    },
  },
])
precacheAndRoute(files)
cleanupOutdatedCaches()
registerRoute(
  new NavigationRoute(createHandlerBoundToURL('index.html'), { denylist: [new RegExp(serverPaths)] }),
)
clientsClaim()
// The app says when nobody is at work.
self.addEventListener('message', ({ data }) => {
  if (data?.type === 'SKIP_WAITING') self.skipWaiting()
})
