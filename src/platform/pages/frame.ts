import { inject, type InjectionKey, type ShallowRef } from 'vue'

interface Frame {
  /** The element that scrolls the page. */
  scroller: ShallowRef<HTMLElement | undefined>
  foot: ShallowRef<HTMLElement | undefined>
  /** Where popups lie: over the page, and gone from sight with it. */
  over: ShallowRef<HTMLElement | undefined>
}

export const frameKey: InjectionKey<Frame> = Symbol('frame')

export const usePageScroller = (): Frame['scroller'] | undefined => inject(frameKey, undefined)?.scroller

export const usePageOver = (): Frame['over'] | undefined => inject(frameKey, undefined)?.over
