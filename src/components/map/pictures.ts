/*
 * Turns the look of a mark into pixels that a map can show as an icon. pictureFor sends badges to
 * one painter and everything else to another; both size a fresh canvas first, paint from back to
 * front and hand back its pixels, as does the arrow for lines. Measures are in CSS pixels, and
 * each canvas is enlarged by sharpness. Theme colours are read from the document at the time of
 * drawing, so a finished picture keeps its colours when the theme changes.
 */
import type { MarkLook, ThemeColor } from './marks'

// Draws marks as pictures for the map, sharp on a phone's screen.

export const sharpness = 3

const colorOf = (name: ThemeColor | 'ink' | 'brand-deep') =>
  getComputedStyle(document.documentElement).getPropertyValue(`--${name}`).trim()

/**
 * Sizes are set before the context gets its scale, since resizing a canvas resets its state. A
 * width of 9 gives 27 real pixels.
 */
function canvasOf(width: number, height: number): CanvasRenderingContext2D {
  const canvas = document.createElement('canvas')
  canvas.width = Math.ceil(width * sharpness)
  canvas.height = Math.ceil(height * sharpness)
  const pen = canvas.getContext('2d')!
  pen.scale(sharpness, sharpness)
  pen.lineCap = pen.lineJoin = 'round'
  return pen
}
const pictureOf = (pen: CanvasRenderingContext2D) =>
  pen.getImageData(0, 0, pen.canvas.width, pen.canvas.height)

/** Each in a square of ten. */
const signs: Record<NonNullable<MarkLook['sign']>, { path: string; filled?: true }> = {
  waiting: { path: 'M5 1a4 4 0 1 0 0 8a4 4 0 1 0 0-8M5 3v2.2l1.4 .8' },
  running: { path: 'M2.4 1v8l6.4-4z', filled: true },
  paused: { path: 'M3 1.6v6.8M7 1.6v6.8' },
  done: { path: 'M1 5.4l2.8 2.8L9 2.2' },
  cancelled: { path: 'M2 2l6 6M8 2l-6 6' },
}

function badge({ text = '', color, sign, chosen, hangs }: MarkLook): ImageData {
  const scale = chosen ? 1.4 : 1
  const font = '700 13px sans-serif'
  // The width of the text must be known before the real canvas is made, so a tiny one measures it.
  // Fonts belong to a context, hence the second setting below.
  const measure = canvasOf(1, 1)
  measure.font = font
  // A sign is 10 wide, with a gap of 4 if a word follows. Alone it gives a width of 0 + 10 + 14 =
  // 24, with 7 free on either side.
  const signRoom = sign ? (text ? 14 : 10) : 0
  const [width, height, tail, edge] = [measure.measureText(text).width + signRoom + 14, 23, 6, 3]
  const pen = canvasOf((width + 2 * edge) * scale, (height + tail + 2 * edge) * scale)
  pen.scale(scale, scale)
  // A hanging badge has its tail on top, at negative heights, so everything moves down to keep the
  // tip inside the canvas.
  pen.translate(edge, edge + (hangs ? tail : 0))
  pen.beginPath()
  pen.roundRect(0, 0, width, height, 5)
  const [root, tip] = hangs ? [0, -tail] : [height, height + tail]
  pen.moveTo(width / 2 - 5, root)
  pen.lineTo(width / 2, tip)
  pen.lineTo(width / 2 + 5, root)
  // The same badge as on a card: light colours carry dark signs.
  const isLight = ['risk-2', 'risk-3', 'risk-4'].includes(color)
  const ink = isLight ? colorOf('ink') : '#fff'
  pen.shadowColor = 'rgb(28 36 48 / 35%)'
  // Canvas shadows ignore the scale of the context, so the blur is multiplied by hand.
  pen.shadowBlur = 3 * sharpness
  pen.strokeStyle = chosen ? colorOf('ink') : '#fff'
  pen.lineWidth = chosen ? 3 : 2.5
  // The outline comes before the fill, which then covers its inner half and the seam between box
  // and tail.
  pen.stroke()
  pen.shadowColor = 'transparent'
  pen.fillStyle = colorOf(color)
  pen.fill()
  pen.fillStyle = pen.strokeStyle = ink
  pen.font = font
  pen.textBaseline = 'middle'
  pen.fillText(text, 7 + signRoom, height / 2 + 1)
  if (sign) {
    pen.translate(7, height / 2 - 5)
    pen.lineWidth = 1.8
    const path = new Path2D(signs[sign].path)
    if (signs[sign].filled) pen.fill(path)
    pen.stroke(path)
  }
  return pictureOf(pen)
}

/** Discs upon one another: how large, and in which colour. */
const discs: Record<'dot' | 'chosen' | 'here', [radius: number, color?: 'white' | 'pale'][]> = {
  dot: [[3.5], [1.7, 'white']],
  chosen: [[11, 'white'], [9]],
  here: [[18, 'pale'], [9.5, 'white'], [7]],
}
/**
 * "here" wins over chosen. The first disc must be the largest: it sets the size, and later ones
 * are painted over it. For "here" that is 2 * 18 + 2 = 38.
 */
function dot({ shape, color, chosen }: MarkLook): ImageData {
  const layers = discs[shape === 'here' ? 'here' : chosen ? 'chosen' : 'dot']
  const size = 2 * layers[0]![0] + 2
  const pen = canvasOf(size, size)
  for (const [radius, fill] of layers) {
    // Set for each disc, or the pale one would leave those after it pale too.
    pen.globalAlpha = fill === 'pale' ? 0.2 : 1
    pen.fillStyle = fill === 'white' ? '#fff' : colorOf(color)
    pen.beginPath()
    pen.arc(size / 2, size / 2, radius, 0, 2 * Math.PI)
    pen.fill()
  }
  return pictureOf(pen)
}

export const pictureFor = (look: MarkLook): ImageData => (look.shape === 'badge' ? badge(look) : dot(look))

/** Lies on a line and points along it. */
export function arrow(): ImageData {
  const pen = canvasOf(16, 16)
  const head = new Path2D('M4 2.5l9 5.5l-9 5.5l2-5.5z')
  pen.strokeStyle = '#fff'
  pen.lineWidth = 3
  pen.stroke(head)
  pen.fillStyle = colorOf('brand-deep')
  pen.fill(head)
  return pictureOf(pen)
}
