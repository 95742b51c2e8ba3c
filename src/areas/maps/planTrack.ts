import { uniqueArrByKey } from '@/common/public/lists'
import { same, type CodeLike } from '@/common/code'
import { isPlace, mapPoint } from '@/common/util/geography'
import type { MapMark, MarkLook } from '@/components/map/marks'

/** One point of somebody's way, in the map service's system. */
export interface TrackPoint {
  longitude: number | string
  latitude: number | string
  /** 0 on the way; 1 begun, 2 worked, 3 done */
  type?: CodeLike
  /** "yyyy-MM-dd HH:mm:ss" */
  createTime: string
  userName?: string
}
export interface PersonTrack {
  name: string
  planGisViews: TrackPoint[]
}
/** What can be looked at: everybody's ways, or one person's. */
export interface TrackRange {
  name: string
  tracks: PersonTrack[]
  /** All of their points, in the order of time. */
  points: TrackPoint[]
}

/** The director comes first, with each stage once, however often it was sent. Who was never located may come without a list. */
export function rangesOf(
  tracks: (Pick<PersonTrack, 'name'> & Partial<PersonTrack>)[],
  directorName: string,
): TrackRange[] {
  const found = tracks.map(track => ({
    ...track,
    planGisViews: (track.planGisViews ?? []).filter(point => isPlace(point.longitude, point.latitude)),
  }))
  const own = found.find(({ name }) => name === directorName)?.planGisViews ?? []
  const people = [
    { name: directorName, planGisViews: uniqueArrByKey(own, 'type') },
    ...found.filter(({ name }) => name !== directorName),
  ]
  const all = people
    .flatMap(({ planGisViews }) => planGisViews)
    .sort((a, b) => (a.createTime < b.createTime ? -1 : a.createTime > b.createTime ? 1 : 0))
  return [
    { name: '全部', tracks: people, points: all },
    ...people.map(track => ({ name: track.name, tracks: [track], points: track.planGisViews })),
  ]
}

export const placeOf = ({ longitude, latitude }: Pick<TrackPoint, 'longitude' | 'latitude'>) =>
  mapPoint(Number(longitude), Number(latitude))

export const clockOf = (time: string): string => (time.length === 19 ? time.slice(11) : time)

const stages: { type: string; text: string; color: MarkLook['color'] }[] = [
  { type: '1', text: '已开工', color: 'brand' },
  { type: '2', text: '已作业', color: 'brand' },
  { type: '3', text: '已收工', color: 'good' },
]
const onTheWay: MarkLook = { shape: 'dot', color: 'brand' }

/** Stages lie on top of the many points between them. */
export const trackMarks = (points: TrackPoint[]): MapMark[] => {
  const marks = points.map((point, index): MapMark => {
    const stage = stages.find(({ type }) => same(type, point.type))
    const at = placeOf(point)
    if (!stage) return { id: String(index), at, look: onTheWay }
    const text = `${stage.text}：${clockOf(point.createTime)}`
    return { id: String(index), at, look: { shape: 'badge', text, color: stage.color } }
  })
  return [...marks.filter(({ look }) => look === onTheWay), ...marks.filter(({ look }) => look !== onTheWay)]
}
