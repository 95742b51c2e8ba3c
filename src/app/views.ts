import { defineAsyncComponent, type Component } from 'vue'
import ForeignPage from './ForeignPage.vue'
import LostPage from './LostPage.vue'
import UnbuiltPage from './UnbuiltPage.vue'

const files = import.meta.glob<{ default: Component }>([
  '/src/pages/**/*.vue',
  '/src/components/showDistance/*.vue',
  '/src/other/**/*.vue',
  '!/src/pages/dev/**',
])
const samples =
  import.meta.env.DEV || import.meta.env.VITE_SAMPLES
    ? import.meta.glob<{ default: Component }>('/src/pages/dev/*.vue')
    : {}

const views = new Map<string, Component>()

/** Each page is a chunk of its own, fetched when it first opens. */
export function viewOf(path: string): Component {
  if (path.startsWith('pelk-safety-home/')) return ForeignPage
  const load = files[`/src/${path}.vue`] ?? samples[`/src/${path}.vue`]
  if (!load) return UnbuiltPage
  const view = views.get(path) ?? defineAsyncComponent({ loader: load, errorComponent: LostPage, delay: 0 })
  views.set(path, view)
  return view
}
