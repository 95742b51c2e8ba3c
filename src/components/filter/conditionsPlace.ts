import { shallowRef, type ShallowRef } from 'vue'
import { usePageScope } from '@/platform/pages'

const places = new WeakMap<object, ShallowRef<HTMLElement | undefined>>()

/** The place above the list that stands in the same page or tab. */
export function useConditionsPlace(): ShallowRef<HTMLElement | undefined> {
  const scope = usePageScope() ?? {}
  if (!places.has(scope)) places.set(scope, shallowRef())
  return places.get(scope)!
}
