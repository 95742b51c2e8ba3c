/*
 * Turns the town plan from ./city, given in metres, into a complete map style with one embedded
 * GeoJSON source. Everything runs once, when the module loads: a seeded generator fills the
 * quarters with lanes and houses, and onMap converts points only as they become features, so all
 * geometry before that step is in metres. Each feature carries a kind and the layers filter by it,
 * so a new kind stays invisible until a layer names it. The order of the layers is the order of
 * painting.
 */
import { areas, cities, lakes, onMap, places, streets, water, type Metres } from './city'

// Draws the invented city as a map style that carries its own data: it needs no tiles, glyphs or pictures.

type Geometry = { type: string; coordinates: unknown }
const feature = (properties: object, geometry: Geometry) => ({ type: 'Feature', properties, geometry })
const line = (way: Metres[], properties: object) =>
  feature(properties, { type: 'LineString', coordinates: way.map(onMap) })
/**
 * A polygon is a list of rings, hence the extra brackets; this one has an outline and no holes.
 * The ring is not closed here, so it has to end on its first point already.
 */
const shape = (ring: Metres[], properties: object) =>
  feature(properties, { type: 'Polygon', coordinates: [ring.map(onMap)] })
const point = (at: Metres, properties: object) =>
  feature(properties, { type: 'Point', coordinates: onMap(at) })

/** The same each time. */
function dice(seed: number): () => number {
  let state = seed
  return () => {
    // The state stays below 2^32, so the product stays below about 7.15e15, under the 2^53 up to
    // which numbers are exact. A larger multiplier would round and change the sequence. Seed 3
    // gives 1018897798 first, which is returned as about 0.237; results are at least 0 and below
    // 1.
    state = (state * 1_664_525 + 1_013_904_223) % 4_294_967_296
    return state / 4_294_967_296
  }
}

/**
 * Counts the edges that a ray going east from the point crosses; an odd count means inside. The
 * modulo joins the last point to the first, so the ring may be open or closed.
 */
const isInside = ([x, y]: Metres, ring: Metres[]) =>
  ring.reduce((inside, [x1, y1], index) => {
    const [x2, y2] = ring[(index + 1) % ring.length]!
    // The first test holds only if the ends lie on different sides of the ray. Level edges drop
    // out there, so the division never meets y2 - y1 = 0, and a corner exactly at height y is not
    // counted twice.
    return y1 > y !== y2 > y && x < x1 + ((y - y1) * (x2 - x1)) / (y2 - y1) ? !inside : inside
  }, false)
/**
 * Measures to the points of the way, not to the stretches between them, so a way with distant
 * points needs more of them first.
 */
const isNear = ([x, y]: Metres, way: Metres[], metres: number) =>
  way.some(([a, b]) => Math.hypot(a - x, b - y) < metres)

/**
 * Adds the middle of each stretch so that isNear finds the river between its bends too. [0,0],
 * [400,0] becomes [0,0], [200,0], [400,0], [400,0]; the last point pairs with itself and its
 * repetition does no harm.
 */
const river = water[0]!.way.flatMap((start, index, all): Metres[] => {
  const end = all[index + 1] ?? start
  return [start, [(start[0] + end[0]) / 2, (start[1] + end[1]) / 2]]
})
const isFree = (spot: Metres) =>
  !isNear(spot, river, 260) && !areas.some(({ kind, ring }) => kind === 'park' && isInside(spot, ring))

interface Quarter {
  /**
   * The south-west corner: columns run east from it and rows north.
   */
  corner: Metres
  columns: number
  rows: number
  /** Of a block, in metres. */
  size: Metres
  /** Houses along a side of a block. */
  houses: Metres
  /**
   * Each quarter has a generator of its own, so a change to one leaves the houses of the others
   * where they are.
   */
  seed: number
}
/** Blocks of houses between small streets. */
const quarters: Quarter[] = [
  { corner: [-1570, -1630], columns: 6, rows: 13, size: [248, 138], houses: [4, 2], seed: 3 },
  { corner: [20, -1700], columns: 6, rows: 14, size: [234, 126], houses: [4, 2], seed: 7 },
  { corner: [-1620, 200], columns: 7, rows: 10, size: [236, 130], houses: [4, 2], seed: 11 },
  { corner: [50, 80], columns: 6, rows: 11, size: [232, 134], houses: [4, 2], seed: 5 },
  { corner: [1640, 220], columns: 4, rows: 4, size: [296, 296], houses: [2, 2], seed: 13 },
  { corner: [-3400, -800], columns: 4, rows: 3, size: [130, 110], houses: [3, 2], seed: 17 },
  { corner: [2130, 2480], columns: 3, rows: 3, size: [130, 110], houses: [3, 2], seed: 19 },
  { corner: [2860, 3500], columns: 4, rows: 4, size: [140, 110], houses: [3, 2], seed: 23 },
  { corner: [5300, -4400], columns: 6, rows: 5, size: [150, 120], houses: [3, 2], seed: 29 },
]

function built({ corner, columns, rows, size: [width, depth], houses: [across, up], seed }: Quarter) {
  const chance = dice(seed)
  const ways: Metres[][] = []
  const blocks: Metres[][] = []
  for (let column = 0; column < columns; column++)
    for (let row = 0; row < rows; row++) {
      const [x, y] = [corner[0] + column * width, corner[1] + row * depth]
      // The middle of the block decides for all of it. A skipped block draws no numbers, so moving
      // the river or a park also changes the houses of the later blocks in the quarter.
      if (!isFree([x + width / 2, y + depth / 2])) continue
      // Only the west and south sides are drawn; the neighbours to the east and north add the
      // other two. Drawing all four would lay shared lanes twice.
      ways.push([
        [x, y + depth],
        [x, y],
        [x + width, y],
      ])
      for (let house = 0; house < across * up; house++) {
        // About one lot in eight stays empty. An empty lot uses one draw and a built one five, so
        // an added or removed draw shifts everything after it.
        if (chance() < 0.12) continue
        // Keeps 16 m free on each side of the block. A block of 248 by 138 with 4 by 2 houses has
        // lots of 54 by 53.
        const [lotX, lotY] = [(width - 32) / across, (depth - 32) / up]
        const west = x + 16 + (house % across) * lotX + 4 + chance() * lotX * 0.18
        const south = y + 16 + Math.floor(house / across) * lotY + 3 + chance() * lotY * 0.2
        // The house ends at most 4 + 0.92 * lotX into its lot, while the next one starts at least
        // 4 m into its own, so neighbours cannot overlap. Raising 0.18 or 0.24 uses up that gap;
        // the same holds for lotY below.
        const east = west + lotX * (0.5 + chance() * 0.24)
        const north = south + lotY * (0.45 + chance() * 0.25)
        blocks.push([
          [west, south],
          [east, south],
          [east, north],
          [west, north],
          [west, south],
        ])
      }
    }
  return { ways, blocks }
}

const all = quarters.map(built)
const highways = cities.slice(1).map(({ at }) => line([[0, 0], at], { kind: 'highway' }))
/**
 * Stops have to come in rising zoom. They are flattened behind three leading parts, so zooms stand
 * at indexes 3, 5, 7 and sizes at 4, 6, 8; wider relies on these places.
 */
const byZoom = (...stops: [zoom: number, size: number][]) => [
  'interpolate',
  ['exponential', 1.6],
  ['zoom'],
  ...stops.flat(),
]
/** As wide as it is in the country, at every scale. */
const inGround = [
  'interpolate',
  ['exponential', 2],
  ['zoom'],
  9,
  ['*', ['get', 'width'], 0.0037],
  19,
  ['*', ['get', 'width'], 3.8],
]
const round = { 'line-cap': 'round', 'line-join': 'round' }
/**
 * Without 'literal' the list of kinds would be read as an expression whose operator is the first
 * kind.
 */
const isKind = (...kinds: string[]) => ['in', ['get', 'kind'], ['literal', kinds]]

type More = Record<string, unknown>
const layer = (type: string, id: string, kinds: string[], paint: More, layout: More, more: More) => ({
  id,
  type,
  source: 'city',
  filter: isKind(...kinds),
  paint,
  layout,
  ...more,
})
/**
 * The id is separate from the kind because lanes, streets and roads are each drawn twice, as an
 * edge and as a surface, and ids must be unique in a style.
 */
const lines = (id: string, kind: string, minzoom: number, color: string, width: unknown, more: More = {}) =>
  layer('line', id, [kind], { 'line-color': color, 'line-width': width }, round, { minzoom, ...more })
const fill = (kind: string, color: string, minzoom = 0) =>
  layer('fill', kind, [kind], { 'fill-color': color }, {}, { minzoom })
const words = (
  kinds: string[],
  size: number,
  color: string,
  minzoom: number,
  layout: More = {},
  more: More = {},
) =>
  layer(
    'symbol',
    `names of ${kinds.join()}`,
    kinds,
    { 'text-color': color, 'text-halo-color': '#ffffff', 'text-halo-width': 1.4 },
    { 'text-field': ['get', 'name'], 'text-font': ['sans-serif'], 'text-size': size, ...layout },
    { minzoom, ...more },
  )

const edge = '#d3dae3'
const widths = {
  lane: byZoom([11, 0.5], [13, 1.6], [16, 8], [19, 34]),
  street: byZoom([9, 1], [12, 4.4], [15, 14], [19, 64]),
  road: byZoom([8, 1.2], [12, 4.8], [15, 14], [19, 60]),
}
/**
 * Enlarges the sizes and leaves the zooms alone. For a lane 0.5 becomes 1.96 at zoom 11 and 34
 * becomes 39.48 at zoom 19; the fixed 1.4 keeps the edge visible on thin lines.
 */
const wider = (width: unknown[]) =>
  width.map((part, index) => (index > 3 && index % 2 === 0 ? Number(part) * 1.12 + 1.4 : part))

/** All in one source: each piece of the map is cut and sent once. */
const features = [
  ...areas.map(({ kind, ring }) => shape(ring, { kind })),
  ...lakes.map(ring => shape(ring, { kind: 'lake' })),
  ...water.map(({ way, ...more }) => line(way, { kind: 'river', ...more })),
  ...all.map(({ blocks }) =>
    feature({ kind: 'house' }, { type: 'MultiPolygon', coordinates: blocks.map(ring => [ring.map(onMap)]) }),
  ),
  ...all.map(({ ways }) =>
    feature({ kind: 'lane' }, { type: 'MultiLineString', coordinates: ways.map(way => way.map(onMap)) }),
  ),
  ...highways,
  ...streets.map(({ way, name, rank }) => line(way, { kind: rank === 1 ? 'road' : 'street', name })),
  ...places.map(({ at, name, kind }) => point(at, { kind, name })),
  ...cities.map(({ at, name }) => point(at, { kind: 'city', name })),
]

const along = { 'symbol-placement': 'line' }
/**
 * All edges come before all surfaces, so that where ways meet no edge cuts across a surface. Names
 * come last to stay on top. City names end at zoom 9.5, exactly where town names begin.
 */
export const cityStyle = {
  version: 8,
  name: '云溪',
  sources: { city: { type: 'geojson', data: { type: 'FeatureCollection', features } } },
  layers: [
    { id: 'ground', type: 'background', paint: { 'background-color': '#eef1f3' } },
    fill('built', '#e4e8ee'),
    fill('works', '#e3e2ec'),
    fill('field', '#eaf0df'),
    fill('wood', '#d6e8d2'),
    fill('park', '#c9e6c4'),
    lines('river', 'river', 0, '#a9d0ee', inGround),
    fill('lake', '#a9d0ee'),
    fill('house', '#e0e4ea', 14),
    lines('lane edge', 'lane', 13.5, edge, wider(widths.lane)),
    lines('street edge', 'street', 9, edge, wider(widths.street)),
    lines('road edge', 'road', 8, '#e3c98d', wider(widths.road)),
    lines('lane', 'lane', 11.4, '#ffffff', widths.lane),
    lines('street', 'street', 9, '#ffffff', widths.street),
    lines('road', 'road', 8, '#fdeec4', widths.road),
    lines('highway', 'highway', 0, '#f0cf8a', byZoom([5, 1.4], [9, 3]), { maxzoom: 9 }),
    words(['river'], 13, '#3f7fb0', 11, { ...along, 'text-letter-spacing': 0.4 }),
    words(['street', 'road'], 12, '#5a6575', 12.5, { ...along, 'symbol-spacing': 320 }),
    words(['spot'], 12, '#5a6575', 12.5),
    words(['village'], 13, '#465160', 10.5),
    words(['town'], 15, '#2c3644', 9.5),
    words(['city'], 15, '#1c2430', 0, {}, { maxzoom: 9.5 }),
  ],
}
