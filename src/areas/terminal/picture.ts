/*
 * Turns a fence and the people near it into a canvas drawing. `fitOf` finds the middle and the
 * scale for a set of places, and `draw` uses that fit to convert each position into canvas units.
 * Later shapes cover earlier ones: area, entrance, arrow, numbered marks, then people. `draw` does
 * not clear the canvas first.
 */
import type { Position } from './calls'
import type { Fence } from './fence'

/** How places come onto the canvas: its middle, and canvas units for a degree. */
interface Fit {
  lng: number
  lat: number
  scale: number
}

/** So much of the canvas the longer side of the picture takes. */
const span = 295

export function fitOf(places: Position[]): Fit {
  const middle = (values: number[]) => (Math.min(...values) + Math.max(...values)) / 2
  const width = (values: number[]) => Math.max(...values) - Math.min(...values)
  // `Math.min()` of nothing is Infinity and `Math.max()` is -Infinity, so the middle would come
  // out as NaN.
  if (!places.length) return { lng: 0, lat: 0, scale: 1 }
  const lngs = places.map(place => place.lng)
  const lats = places.map(place => place.lat)
  const longest = Math.max(width(lngs), width(lats))
  return { lng: middle(lngs), lat: middle(lats), scale: longest ? span / longest : 1 }
}

export interface Picture {
  /**
   * Kept apart from the places: useFence includes the people in the fit even while it hides them,
   * so the outline does not jump.
   */
  fit: Fit
  fence: Fence
  hasEntrance: boolean
  people: Position[]
}

interface Spot {
  x: number
  y: number
}

/** Head and shoulders. */
const person = 'M0-15a5.5 5.5 0 1 1 0 11a5.5 5.5 0 1 1 0-11zM-10 10a10 12 0 0 1 20 0z'

/** Draws a picture on a square with sides of this length. North is up. */
export function draw(ctx: CanvasRenderingContext2D, side: number, picture: Picture): void {
  const { fit, fence, hasEntrance, people } = picture
  // Canvas y grows downwards, hence the minus that puts north on top.
  const spotOf = ({ lng, lat }: Position): Spot => ({
    x: side / 2 + (lng - fit.lng) * fit.scale,
    y: side / 2 - (lat - fit.lat) * fit.scale,
  })
  const path = (spots: Spot[]) => {
    ctx.beginPath()
    // After `beginPath` the first `lineTo` only sets the starting point.
    for (const { x, y } of spots) ctx.lineTo(x, y)
  }
  const stroke = (color: string, width: number) => {
    ctx.strokeStyle = color
    ctx.lineWidth = width
    ctx.stroke()
  }
  const fill = (color: string) => {
    ctx.fillStyle = color
    ctx.fill()
  }
  const write = (text: string, { x, y }: Spot, color: string) => {
    ctx.fillStyle = color
    ctx.fillText(text, x, y)
  }
  ctx.font = '12px sans-serif'
  ctx.textAlign = 'center'
  ctx.textBaseline = 'middle'

  const points = fence.points.map(spotOf)
  const ball = fence.ball.map(spotOf)
  if (points.length > 1) {
    path(points)
    ctx.closePath()
    fill('#81D3F8')
    stroke('#797979', 3)
  }
  // The entrance is the side that closes the outline, from the last point back to the first. For a
  // square from `squareAround` that is the south side.
  const [first, last] = [points[0], points.at(-1)]
  if (hasEntrance && first && last) {
    path([first, last])
    stroke('#F59A23', 5)
    write('出入口', { x: (first.x + last.x) / 2, y: (first.y + last.y) / 2 }, '#057E79')
  }
  const [stand, aim] = ball
  if (stand && aim) {
    // With stand at (100, 100) and aim at (200, 100) the angle is 0. The tip lies at (190, 100),
    // on the edge of the aim's circle of radius 10 that is drawn later, and the barbs at about
    // (172.7, 90) and (172.7, 110).
    const angle = Math.atan2(aim.y - stand.y, aim.x - stand.x)
    const back = ({ x, y }: Spot, turn: number, by: number) => ({
      x: x - by * Math.cos(angle + turn),
      y: y - by * Math.sin(angle + turn),
    })
    const tip = back(aim, 0, 10)
    path([tip, back(tip, Math.PI / 6, 20), back(tip, -Math.PI / 6, 20)])
    fill('#0000FF')
    path(ball)
    stroke('#0000FF', 3)
  }
  // Drawn after the lines, so that the circles cover their ends.
  const marks = [
    ...points.map((spot, at) => ({ spot, text: String(at + 1), color: '#D9001B' })),
    ...ball.map((spot, at) => ({ spot, text: fence.ball[at]!.txt, color: '#0000FF' })),
  ]
  for (const { spot, text, color } of marks) {
    ctx.beginPath()
    ctx.arc(spot.x, spot.y, 10, 0, 2 * Math.PI)
    fill(color)
    stroke('#797979', 3)
    write(text, spot, '#FFFFFF')
  }
  const figure = new Path2D(person)
  for (const each of people) {
    const { x, y } = spotOf(each)
    ctx.save()
    // The figure is outlined around the origin, so the origin is moved to the person. `restore`
    // has to come before the name is written, or x and y would be added twice.
    ctx.translate(x, y)
    ctx.strokeStyle = '#FFFFFF'
    ctx.lineWidth = 3
    // The fill then covers the inner half of this line and leaves a white rim.
    ctx.stroke(figure)
    ctx.fillStyle = '#0C5A66'
    ctx.fill(figure)
    ctx.restore()
    write(each.perName ?? '', { x, y: y + 20 }, '#0000FF')
  }
}
