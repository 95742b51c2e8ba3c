import { mapPoint, type MapPoint } from '@/common/util/geography'

/** A colour of the theme, by its name there. */
export type ThemeColor =
  'brand' | 'good' | 'warn' | 'bad' | 'ink-3' | 'risk-1' | 'risk-2' | 'risk-3' | 'risk-4' | 'risk-5'

export interface MarkLook {
  /** A badge carries a word above the place, a dot lies on it, and "here" is where the phone is. */
  shape: 'badge' | 'dot' | 'here'
  text?: string
  color: ThemeColor
  /** How things stand there, before the word. */
  sign?: 'waiting' | 'running' | 'paused' | 'done' | 'cancelled'
  /** Its badge lies below the place. */
  hangs?: boolean
  /** Larger than the others. */
  chosen?: boolean
}

export interface MapMark {
  id: string
  at: MapPoint
  look: MarkLook
  /** Below the mark, where there is room for it. */
  label?: string
}
export interface MapLine {
  points: MapPoint[]
  /** Shows the direction. */
  arrows?: boolean
}
export interface MapCircle {
  center: MapPoint
  /** In metres. */
  radius: number
}

const earth = 6378137
const { PI, cos, sin } = Math

/** A closed ring of so many points around a place. */
export function ringAround({ center: [longitude, latitude], radius }: MapCircle, count = 72): MapPoint[] {
  const degrees = ((radius / earth) * 180) / PI
  return Array.from({ length: count + 1 }, (_, at) => {
    const angle = (2 * PI * (at % count)) / count
    return mapPoint(
      longitude + (degrees * cos(angle)) / cos((latitude * PI) / 180),
      latitude + degrees * sin(angle),
    )
  })
}

export const markLook = (look: MarkLook): string => JSON.stringify(look)
