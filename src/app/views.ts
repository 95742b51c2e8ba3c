/*
 * Turns a page path into the Vue component to show for it. viewOf tries the foreign portal first,
 * then the views already made, then the files found at build time, and falls back to UnbuiltPage.
 * The first page is imported directly and put in the map beforehand, so it needs no fetch.
 */
import { defineAsyncComponent, type Component } from 'vue'
import FirstPage from '@/pages/comm/index.vue'
import type { PagePath } from '@/platform/pages'
import ForeignPage from './ForeignPage.vue'
import LostPage from './LostPage.vue'
import UnbuiltPage from './UnbuiltPage.vue'

/**
 * The first page is left out because it is imported above, and the dev pages because they are
 * added separately below.
 */
const files = import.meta.glob<{ default: Component }>([
  '/src/pages/**/*.vue',
  '/src/components/showDistance/*.vue',
  '/src/other/**/*.vue',
  '!/src/pages/dev/**',
  '!/src/pages/comm/index.vue',
])
/**
 * Without DEV or VITE_SAMPLES this is empty, so a path under pages/dev ends at UnbuiltPage.
 */
const samples =
  import.meta.env.DEV || import.meta.env.VITE_SAMPLES
    ? import.meta.glob<{ default: Component }>('/src/pages/dev/*.vue')
    : {}

export const firstPage: PagePath = 'pages/comm/index'

const views = new Map<string, Component>([[firstPage, FirstPage]])

/** Each page but the first is a chunk of its own, fetched when it first opens. */
export function viewOf(path: string): Component {
  if (path.startsWith('pelk-safety-home/')) return ForeignPage
  const known = views.get(path)
  if (known) return known
  // For example, 'pages/comm/about' looks up '/src/pages/comm/about.vue'.
  const load = files[`/src/${path}.vue`] ?? samples[`/src/${path}.vue`]
  if (!load) return UnbuiltPage
  // defineAsyncComponent makes a new component at each call, so the result is kept in the map;
  // otherwise a second call for the same path would give Vue a different component and remount the
  // page. LostPage shows when the chunk cannot be loaded.
  const view = defineAsyncComponent({ loader: load, errorComponent: LostPage, delay: 0 })
  views.set(path, view)
  return view
}
