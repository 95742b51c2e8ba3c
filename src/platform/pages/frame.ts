import { inject, type InjectionKey, type ShallowRef } from 'vue'

export interface Frame {
  /** The element that scrolls the page. */
  scroller: ShallowRef<HTMLElement | undefined>
  foot: ShallowRef<HTMLElement | undefined>
}

export const frameKey: InjectionKey<Frame> = Symbol('frame')

export const usePageScroller = (): Frame['scroller'] | undefined => inject(frameKey, undefined)?.scroller
