/**
 * How much larger than normal the phone's letters are, for text that is painted: no style reaches it. Charts have room
 * for no more than 1.3: a tap tells more.
 */
export const textScale = (): number =>
  Math.min(1.3, parseFloat(getComputedStyle(document.documentElement).lineHeight) / 15)
