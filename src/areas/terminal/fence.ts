import { get, post, withQuery } from '@/common/httpServiceZQ'
import { done, type Result } from '@/common/result'
import { distance } from '@/common/util/geography'
import type { Position, TerminalCode } from './calls'

// An electronic fence: the outlines of a site's areas. The work area has a control ball too, and where it looks.

export const workArea = '2020002'
export const builtInRegions: TerminalCode[] = [
  { code: workArea, label: '作业区' },
  { code: '2020001', label: '危险区' },
  { code: '2020003', label: '基坑' },
  { code: '2020004', label: '铁塔' },
  { code: '2020005', label: '电杆' },
  { code: '2020006', label: '变压器' },
  { code: '2020007', label: '其他标志物' },
]

/** "布" is where the control ball stands, "前" what it faces. */
export type BallText = '布' | '前'
interface Ball extends Position {
  txt: BallText
}

export interface Fence {
  /** Code of the region. */
  type: string
  points: Position[]
  /** Where it stands first, then what it faces. */
  ball: Ball[]
}

// --- as the server keeps it: the ball's two marks come last among the points of the work area ----------------------

interface RailPoint {
  fenceLatitude: number
  fenceLongitude: number
  fenceHeight?: number
  fenceOrderNo: number
}
interface RailDraw {
  ticketNo?: string
  fences?: { type: string; railList?: RailPoint[] }[]
}

function fenceOf({ railList = [], ...fence }: NonNullable<RailDraw['fences']>[number]): Fence {
  const type = String(fence.type)
  const points = railList
    .toSorted((a, b) => Number(a.fenceOrderNo) - Number(b.fenceOrderNo))
    .map(({ fenceLatitude, fenceLongitude, fenceHeight }): Position => ({
      lat: Number(fenceLatitude),
      lng: Number(fenceLongitude),
      height: fenceHeight,
    }))
  const marks = type === workArea && points.length > 4 ? points.splice(-2) : []
  return { type, points, ball: marks.map((mark, at) => ({ ...mark, txt: at ? '前' : '布' })) }
}

export async function getFences(planId: string): Promise<Result<Fence[]>> {
  const reply = await get<RailDraw | null>(withQuery('/quv-sync/camera/rail_draw/_get', { ticketNo: planId }))
  return reply.success ? done((reply.data?.fences ?? []).map(fenceOf)) : reply
}

export const saveFences = (planId: string, fences: Fence[]): Promise<Result<unknown>> =>
  post('/quv-sync/camera/send/rail_draw', {
    ticketNo: planId,
    fences: fences.map(({ type, points, ball }) => ({
      type,
      railList: [...points, ...ball].map(({ lat, lng, height }, at) => ({
        fenceLatitude: lat,
        fenceLongitude: lng,
        fenceHeight: height,
        fenceOrderNo: at + 1,
      })),
    })),
  })

/** The server would take the last two points for the ball. */
export const lacksBall = ({ type, points, ball }: Fence): boolean =>
  type === workArea && ball.length < 2 && points.length + ball.length > 4

// --- drawing ---------------------------------------------------------------------------------------------------------

/** The fences with this one in the place of its region's; one that is not complete changes nothing. */
export function withFence(fences: Fence[], fence: Fence): Fence[] {
  const least = fence.type === workArea ? 5 : 3
  if (fence.points.length + fence.ball.length < least) return fences
  const at = fences.findIndex(each => each.type === fence.type)
  return at < 0 ? [...fences, fence] : fences.with(at, fence)
}

/** The areas that are drawn, each as a text: whoever draws one does so as a whole. */
export type Drawn = Record<string, string>
/** Who stood there is of no interest. */
const place = ({ lat, lng, height }: Position): Position => ({ lat, lng, height })
const textOf = ({ type, points, ball }: Fence) =>
  JSON.stringify({
    type,
    points: points.map(place),
    ball: ball.map(mark => ({ ...place(mark), txt: mark.txt })),
  })
export const drawnIn = (...fences: Fence[]): Drawn =>
  Object.fromEntries(
    fences.map(fence => [fence.type, fence.points.length + fence.ball.length ? textOf(fence) : '']),
  )
export const fencesOf = (drawn: Drawn): Fence[] =>
  Object.values(drawn)
    .filter(Boolean)
    .map(text => JSON.parse(text) as Fence)

export const withBall = (ball: Ball[], mark: Ball): Ball[] => {
  const others = ball.filter(each => each.txt !== mark.txt)
  return mark.txt === '布' ? [mark, ...others] : [...others, mark]
}

export type MarkKind = 'point' | 'ball'

/** Takes away what was marked last: marks of the kind that was worked on, then those of the other. */
export function withoutLast({ points, ball }: Fence, kind: MarkKind, lastBall?: BallText) {
  if (kind === 'point' ? points.length : !ball.length)
    return { points: points.slice(0, -1), ball, kind: 'point' as const }
  const removed = ball.find(each => each.txt === lastBall) ?? ball[0]
  return { points, ball: ball.filter(each => each !== removed), kind: 'ball' as const }
}

const step = 0.0001
/** How many steps from the centre are at least 75 m. */
function stepsTo({ lat, lng }: Position, north: number, east: number): number {
  let steps = 1
  while (distance(lat, lng, lat + steps * step * north, lng + steps * step * east) < 75) steps++
  return steps * step
}

/** A square around somebody, at least 75 m to each side. Its south side is the entrance. */
export function squareAround(centre: Position): Fence {
  const { lat, lng } = centre
  const [north, south] = [lat + stepsTo(centre, 1, 0), lat - stepsTo(centre, -1, 0)]
  const [east, west] = [lng + stepsTo(centre, 0, 1), lng - stepsTo(centre, 0, -1)]
  const corners = [
    [south, west],
    [north, west],
    [north, east],
    [south, east],
  ] as const
  return { type: workArea, points: corners.map(([lat, lng]) => ({ lat, lng, height: 10 })), ball: [] }
}
