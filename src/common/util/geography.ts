/*
 * Shifts phone positions to GCJ-02, tells whether a point lies in a polygon and measures
 * distances. Points are pairs with the longitude first, but the polygon test and the distance take
 * the latitude first, so swapped arguments pass the type checker unnoticed. Pairs carry their
 * system in their type only.
 */
import { settings } from '@/settings'

type Point = readonly [longitude: number, latitude: number]

/**
 * Exists for the type checker alone. No pair has this property at run time, hence the casts below.
 */
declare const system: unique symbol
/** Longitude and latitude in one system of coordinates; systems do not mix. */
type In<S extends string> = Point & { readonly [system]: S }
/** What phones give. */
type Wgs84 = In<'WGS-84'>
/** What the app keeps, shows and sends. */
export type Gcj02 = In<'GCJ-02'>
/** The map service's own. */
export type MapPoint = In<'map service'>

/**
 * These three label a pair and convert nothing; the caller has to know the system.
 */
export const wgs84 = (longitude: number, latitude: number): Wgs84 => [longitude, latitude] as unknown as Wgs84
export const gcj02 = (longitude: number, latitude: number): Gcj02 => [longitude, latitude] as unknown as Gcj02
export const mapPoint = (longitude: number, latitude: number): MapPoint =>
  [longitude, latitude] as unknown as MapPoint

/** Servers send nothing, or 0 and 0, for a place that isn't known. */
export const isPlace = (longitude: unknown, latitude: unknown): boolean =>
  !!Number(longitude) && !!Number(latitude)

const axis = 6378245
/**
 * Already squared, so toGcj02 uses it as it is.
 */
const eccentricity = 0.00669342162296594323
const { PI, abs, asin, cos, sin, sqrt } = Math

const waves = (x: number) => ((20 * sin(6 * x * PI) + 20 * sin(2 * x * PI)) * 2) / 3
const shiftedLatitude = (x: number, y: number) =>
  -100 +
  2 * x +
  3 * y +
  0.2 * y * y +
  0.1 * x * y +
  0.2 * sqrt(abs(x)) +
  waves(x) +
  ((20 * sin(y * PI) + 40 * sin((y / 3) * PI)) * 2) / 3 +
  ((160 * sin((y / 12) * PI) + 320 * sin((y * PI) / 30)) * 2) / 3
const shiftedLongitude = (x: number, y: number) =>
  300 +
  x +
  2 * y +
  0.1 * x * x +
  0.1 * x * y +
  0.1 * sqrt(abs(x)) +
  waves(x) +
  ((20 * sin(x * PI) + 40 * sin((x / 3) * PI)) * 2) / 3 +
  ((150 * sin((x / 12) * PI) + 300 * sin((x / 30) * PI)) * 2) / 3

/**
 * The shifts come in metres. Dividing by the earth's radius at this latitude, and for the east
 * also by the cosine, makes them degrees. 116.3975, 39.9087 becomes about 116.4037, 39.9101.
 */
export function toGcj02([longitude, latitude]: Wgs84): Gcj02 {
  const [x, y] = [longitude - 105, latitude - 35]
  const radians = (latitude / 180) * PI
  const magic = 1 - eccentricity * sin(radians) ** 2
  const north = (shiftedLatitude(x, y) * 180) / (((axis * (1 - eccentricity)) / (magic * sqrt(magic))) * PI)
  const east = (shiftedLongitude(x, y) * 180) / ((axis / sqrt(magic)) * cos(radians) * PI)
  return gcj02(longitude + east, latitude + north)
}

/** Whether a point lies inside a polygon; a shared corner is counted once. */
export function IsPtInPoly(latitude: number, longitude: number, points: readonly Point[]): boolean {
  if (points.length < 3) return false
  let inside = false
  points.forEach(([x1, y1], at) => {
    // The last point is joined to the first. A list that repeats its first point at the end only
    // adds an edge without length, which never crosses.
    const [x2, y2] = points[(at + 1) % points.length]!
    // The lower end of an edge counts and the upper does not, so a corner between two rising edges
    // counts once. Level edges never count, which also keeps the division below from being by
    // zero.
    const crosses = (y1 <= latitude && latitude < y2) || (y2 <= latitude && latitude < y1)
    // Counts crossings at smaller longitudes; an odd number means inside. The edge from 0, 0 to 2,
    // 2 crosses latitude 1 at longitude 1.
    if (crosses && x1 - ((x1 - x2) * (y1 - latitude)) / (y1 - y2) < longitude) inside = !inside
  })
  return inside
}

/**
 * Empty text becomes 0, and text that is no number becomes NaN, which crosses no edge and gives
 * false.
 */
export const checkInTarvia = (latitude: number | string, longitude: number | string): boolean =>
  IsPtInPoly(Number(latitude), Number(longitude), settings.provinceBoundary)

/** Metres between two points, to a tenth. */
export function distance(
  latitude1: number,
  longitude1: number,
  latitude2: number,
  longitude2: number,
): number {
  const [p, q, a, b] = [latitude1, latitude2, latitude1 - latitude2, longitude1 - longitude2].map(
    degrees => (degrees * PI) / 180,
  ) as [number, number, number, number]
  // The haversine formula: the angle between both points seen from the earth's centre.
  const angle = 2 * asin(sqrt(sin(a / 2) ** 2 + cos(p) * cos(q) * sin(b / 2) ** 2))
  // Kilometres times 10,000 are tenths of a metre, rounded and then divided back to metres.
  return Math.round(angle * 6378.137 * 10000) / 10
}
