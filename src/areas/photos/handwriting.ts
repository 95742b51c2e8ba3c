interface Point {
  x: number
  y: number
  time: number
  /** From the point before, in units of the pen. */
  dis: number
  /** Of the stroke here. */
  r: number
}
type Spot = Pick<Point, 'x' | 'y' | 'time'>
/** The outline of a bit of a stroke: where it begins, then four cubic curves. */
type Outline = number[][]

/** Widths of the pen by the value of its choice. */
const sizes: Record<number, { lineSize: number; lineMin: number; lineMax: number }> = {
  30: { lineSize: 1.5, lineMin: 1, lineMax: 3 },
  40: { lineSize: 1.5, lineMin: 2, lineMax: 3.5 },
  50: { lineSize: 3, lineMin: 2, lineMax: 3.5 },
}
const pressure = 0.5
const smoothness = 100

const middle = (a: Pick<Point, 'x' | 'y'>, b: Pick<Point, 'x' | 'y'>) => ({
  x: (a.x + b.x) / 2,
  y: (a.y + b.y) / 2,
})
/** @public */
export const distance = (a: Pick<Point, 'x' | 'y'>, b: Pick<Point, 'x' | 'y'>): number =>
  5 * Math.hypot(a.x - b.x, a.y - b.y)

/** The outline of a stroke that passes three points, as wide as its first and its last one say. */
function ctaCalc(
  { x: x1, y: y1, r: r1 }: Omit<Point, 'time' | 'dis'>,
  { x: x2, y: y2 }: Pick<Point, 'x' | 'y'>,
  { x: x3, y: y3, r: r3 }: Omit<Point, 'time' | 'dis'>,
): Outline {
  const scaled = (x: number, y: number, r: number) => {
    const factor = r / (2 * Math.sqrt(x * x + y * y + 0.0001))
    return [x * factor, y * factor] as const
  }
  const [l, u] = scaled(x2 - x1, y2 - y1, r1)
  const [f, p] = [u, -l]
  const [h, q] = scaled(x2 - x3, y2 - y3, r3)
  const [m, v] = [-q, h]
  const path = [
    [x1 + f, y1 + p],
    [x2 + f, y2 + p, x2 + m, y2 + v, x3 + m, y3 + v],
    [x3 + m - h, y3 + v - q, x3 - m - h, y3 - v - q, x3 - m, y3 - v],
    [x2 - m, y2 - v, x2 - f, y2 - p, x1 - f, y1 - p],
    [x1 - f - l, y1 - p - u, x1 + f - l, y1 + p - u, x1 + f, y1 + p],
  ]
  return path.map(numbers => numbers.map(number => Math.round(number * 10) / 10))
}

/** A pen whose strokes are smooth, and wide where the finger is slow. */
export class Handwriting {
  lineColor = '#FFFFFF'
  #width = { lineSize: 3, lineMin: 2.5, lineMax: 3 }
  #radius = 1
  /** The stroke in progress, newest point first. */
  #line: Point[] = []
  #drawn: { outline: Outline; colour: string }[] = []

  constructor(private context: CanvasRenderingContext2D) {}

  get isEmpty(): boolean {
    return this.#drawn.length === 0
  }

  selectSlideValue(size: number): void {
    this.#width = sizes[size] ?? this.#width
  }

  penStart(spot: Spot): void {
    this.#line = []
    this.#add(spot)
  }

  penMove(spot: Spot): void {
    if (this.#line.length) this.#add(spot)
  }

  penEnd(spot: Spot): void {
    this.penMove(spot)
    this.#line = []
  }

  retDraw(): void {
    const { canvas } = this.context
    this.#drawn = []
    this.context.save()
    this.context.resetTransform()
    this.context.clearRect(0, 0, canvas.width, canvas.height)
    this.context.restore()
  }

  /** All strokes once more, on a surface of another size. */
  drawOn(context: CanvasRenderingContext2D): void {
    for (const { outline, colour } of this.#drawn) bethelDraw(context, outline, colour)
  }

  #add({ x, y, time }: Spot): void {
    const before = this.#line[0]
    this.#line.unshift({ x, y, time, dis: before ? distance({ x, y }, before) : 0, r: this.#radius })
    if (before) this.#calcBethelLine()
  }

  /** The newest bit of the stroke, bent between the middles of its last points. */
  #calcBethelLine(): void {
    const [newest, last, older] = this.#line as [Point, Point, Point?]
    const start = older ? middle(older, last) : last
    const end = middle(last, newest)
    const control = older ? last : middle(start, end)
    const before = this.#radius
    this.#radius = newest.r = this.#widthAt(distance(end, start))
    const along = Array.from({ length: 5 }, (_, i) => {
      const t = i / 4
      const at = (from: number, by: number, to: number) =>
        (1 - t) ** 2 * from + 2 * t * (1 - t) * by + t ** 2 * to
      return {
        x: at(start.x, control.x, end.x),
        y: at(start.y, control.y, end.y),
        r: before + ((newest.r - before) / 5) * i,
      }
    }) as [Pick<Point, 'x' | 'y' | 'r'>, ...Pick<Point, 'x' | 'y' | 'r'>[]]
    for (const first of [0, 2]) {
      const outline = ctaCalc(along[first]!, along[first + 1]!, along[first + 2]!)
      this.#drawn.push({ outline, colour: this.lineColor })
      bethelDraw(this.context, outline, this.lineColor)
    }
  }

  #widthAt(chord: number): number {
    const { lineSize, lineMin, lineMax } = this.#width
    let way = 0
    let time = 0
    for (let i = 0; i + 1 < this.#line.length && way <= smoothness; i++) {
      way += this.#line[i]!.dis
      time += this.#line[i]!.time - this.#line[i + 1]!.time
    }
    // A finger that rests is as slow as can be.
    return Math.min(chord ? (time / chord) * pressure + lineMin : lineMax, lineMax) * lineSize
  }
}

function bethelDraw(context: CanvasRenderingContext2D, [start, ...curves]: Outline, colour: string): void {
  context.beginPath()
  context.moveTo(start![0]!, start![1]!)
  for (const curve of curves)
    context.bezierCurveTo(...(curve as [number, number, number, number, number, number]))
  context.fillStyle = context.strokeStyle = colour
  context.stroke()
  context.fill()
}
