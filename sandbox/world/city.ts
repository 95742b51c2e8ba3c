import { toGcj02, wgs84 } from '../../src/common/util/geography'

// The invented city, in metres east and north of its middle. Map, addresses and searches are made of this.

export type Metres = readonly [east: number, north: number]
type LngLat = [longitude: number, latitude: number]

/** The map service's own system of coordinates lies a little beside the others. */
const shift = [0.0065, 0.006] as const
export const fromGcj02 = ([longitude, latitude]: readonly [number, number]): LngLat => [
  longitude + shift[0],
  latitude + shift[1],
]

/** Where the first of its people stands, in WGS-84. */
const middle = [112.1, 28.2] as const
const [middleX, middleY] = fromGcj02(toGcj02(wgs84(...middle)))
const degree = [Math.cos((28.2 * Math.PI) / 180) * 111_320, 111_000] as const
const round = (value: number) => Math.round(value * 1e5) / 1e5
export const onMap = ([east, north]: Metres): LngLat => [
  round(middleX + east / degree[0]),
  round(middleY + north / degree[1]),
]
export const inMetres = ([longitude, latitude]: readonly [number, number]): Metres => [
  (longitude - middleX) * degree[0],
  (latitude - middleY) * degree[1],
]

/** As satellites tell it; so near to the middle the systems lie evenly apart. */
export const nearWgs84 = ([east, north]: Metres): LngLat => [
  middle[0] + east / degree[0],
  middle[1] + north / degree[1],
]

const points = (text: string): Metres[] =>
  text.split(' ').map(pair => pair.split(',').map(Number) as unknown as Metres)

/** A line through a few points, without corners. */
function smooth(through: Metres[], pieces = 8): Metres[] {
  const at = (index: number) => through[Math.min(through.length - 1, Math.max(0, index))]!
  return through.flatMap((start, index) => {
    if (index === through.length - 1) return [start]
    const [before, end, after] = [at(index - 1), at(index + 1), at(index + 2)]
    return Array.from({ length: pieces }, (_, piece) => {
      const t = piece / pieces
      const bend = (axis: 0 | 1) => {
        const [a, b, c, d] = [before[axis], start[axis], end[axis], after[axis]]
        return b + 0.5 * t * (c - a + t * (2 * a - 5 * b + 4 * c - d + t * (3 * (b - c) + d - a)))
      }
      return [bend(0), bend(1)] as const
    })
  })
}

interface Street {
  name: string
  /** 1 leads out of the city, 2 through it, 3 is a street of a quarter. */
  rank: 1 | 2 | 3
  way: Metres[]
}
const street = (rank: Street['rank'], name: string, way: string): Street => ({
  name,
  rank,
  way: smooth(points(way)),
})
export const streets: Street[] = [
  street(2, '东大街', '-2700,330 -1600,170 0,60 1440,40 2900,-180'),
  street(2, '人民路', '-120,-3000 -40,-1650 0,60 90,1600 40,2800'),
  street(2, '工业路', '1340,-2900 1400,-1760 1440,40 1500,1540 1700,2300'),
  street(2, '西环路', '-1380,-2700 -1500,-1640 -1600,170 -1650,1500 -1500,2500'),
  street(2, '北环路', '-2600,1350 -1650,1500 90,1600 1500,1540 3100,1750'),
  street(2, '南大街', '-2700,-1800 -1500,-1640 -40,-1650 1400,-1760 3000,-2250'),
  street(2, '滨江路', '-1540,-240 -900,-330 300,-690 1400,-560 2700,-960 3600,-1420'),
  street(1, '青峰公路', '1500,1540 2350,2400 3000,3300 3500,4600 4700,6600'),
  street(1, '青岚公路', '1400,-1760 2700,-2900 4500,-3700 6400,-4600 9000,-5200'),
  street(1, '河口路', '-1600,170 -2500,-420 -3500,-620 -5200,-300 -8200,-900'),
  street(1, '云北公路', '40,2800 -300,4200 -1600,5900 -2100,8600'),
  street(1, '云南公路', '-120,-3000 -500,-4300 200,-6200 -300,-8800'),
]

interface Place {
  name: string
  at: Metres
  /** Towns have districts of their own. */
  kind: 'town' | 'village' | 'spot'
}
const place = (kind: Place['kind'], name: string, at: string): Place => ({ kind, name, at: points(at)[0]! })
export const places: Place[] = [
  place('town', '云溪镇', '-480,700'),
  place('town', '青峰乡', '3100,3700'),
  place('town', '青岚镇', '5600,-4100'),
  place('village', '河口村', '-3150,-560'),
  place('village', '峰南村', '2350,2650'),
  place('village', '峰北村', '3650,5000'),
  place('village', '柳塘村', '-2900,2700'),
  place('village', '石桥村', '-600,-4300'),
  place('spot', '工业园', '2150,820'),
  place('spot', '新城小区', '-820,1080'),
  place('spot', '人民公园', '560,1080'),
  place('spot', '云溪变电站', '-2050,-1050'),
  place('spot', '云溪供电公司', '330,240'),
  place('spot', '云溪火车站', '-700,-2230'),
  place('spot', '市第一医院', '760,-1240'),
  place('spot', '体育中心', '2250,-1700'),
]

export const water: { name: string; width: number; way: Metres[] }[] = [
  {
    name: '云溪河',
    width: 170,
    way: smooth(
      points(
        '-12000,2600 -7000,900 -4300,620 -2700,-60 -1500,-560 300,-960 1500,-820 2800,-1250 5200,-1500 8000,-900 12000,-2400',
      ),
    ),
  },
  { name: '', width: 50, way: smooth(points('-3600,7000 -3300,4200 -2300,2300 -2700,700 -2700,-60')) },
]

/** A closed shape without corners. */
const ring = (text: string): Metres[] => {
  const corners = points(text)
  const [first, second] = corners as [Metres, Metres]
  const pieces = 5
  return smooth([corners.at(-1)!, ...corners, first, second], pieces).slice(
    pieces,
    pieces * (corners.length + 1) + 1,
  )
}
const area = (kind: 'built' | 'works' | 'field' | 'wood' | 'park', text: string) => ({
  kind,
  ring: ring(text),
})
/** What lies below comes first. */
export const areas = [
  area('field', '-5200,3200 -3700,3900 -2900,5600 -4400,6900 -6000,5200'),
  area('field', '-5600,1500 -4100,1300 -3300,2000 -4300,2700 -5700,2500'),
  area('field', '-3100,-2600 -1700,-3100 -1200,-4700 -2500,-5600 -3300,-4100'),
  area('field', '3700,-200 5200,-500 6300,600 5300,1600 3900,1100'),
  area('field', '3300,-2200 5000,-2100 6400,-3100 4900,-3300'),
  area('field', '300,-3400 1500,-3100 2100,-3600 900,-4100 100,-4000'),
  area(
    'built',
    '-1900,1800 0,2250 1750,1950 2050,1500 1650,-200 1800,-1700 1400,-2350 -100,-2500 -1750,-2100 -1850,0',
  ),
  area('park', '330,760 840,730 960,1010 850,1300 380,1290 310,1050'),
  area('park', '1900,-1420 2600,-1500 2700,-1900 2100,-2000 1850,-1750'),
  area('park', '-1380,-700 -300,-1060 200,-1160 150,-1300 -700,-1260 -1400,-900'),
  area('wood', '3900,2300 5600,2700 6900,4400 6200,6900 4900,5800 4300,4100'),
  area('wood', '900,3300 2000,3900 2500,5600 1300,7000 200,5800 300,4200'),
  area('wood', '-6900,-1900 -4700,-1500 -3300,-2500 -3600,-4300 -5600,-5100 -7400,-3800'),
  area('wood', '1300,-4300 2800,-4200 3600,-5400 2700,-7000 1200,-6300'),
  area('works', '1620,200 2800,120 2900,1400 1640,1440'),
]

export const lakes = [ring('520,900 640,860 800,930 790,1060 660,1120 540,1040')]

/** Other cities of the province, in the direction and distance of their power-supply companies. */
export const cities: Place[] = [
  ['云溪市', '0,0'],
  ['青岚市', '46000,-31000'],
  ['临江市', '-52000,38000'],
  ['南屏市', '21000,-118000'],
  ['石门市', '-98000,-42000'],
  ['白沙市', '104000,52000'],
  ['金川市', '-61000,118000'],
  ['安平市', '48000,126000'],
  ['东陵市', '136000,-62000'],
].map(([name, at]) => place('town', name!, at!))

// --- where something is ----------------------------------------------------------------------------------------------

const apart = (a: Metres, b: Metres) => Math.hypot(a[0] - b[0], a[1] - b[1])
const nearest = (all: Place[], spot: Metres): Place =>
  all.reduce((best, each) => (apart(each.at, spot) < apart(best.at, spot) ? each : best))

/** How far a street is, and how far along it one has come by then. */
function reach({ way }: Street, spot: Metres): { off: number; along: number; side: number } {
  let walked = 0
  let best = { off: Infinity, along: 0, side: 0 }
  for (const [index, [x, y]] of way.slice(0, -1).entries()) {
    const [dx, dy] = [way[index + 1]![0] - x, way[index + 1]![1] - y]
    const length = Math.hypot(dx, dy)
    const part = Math.max(0, Math.min(1, ((spot[0] - x) * dx + (spot[1] - y) * dy) / length ** 2))
    const off = apart(spot, [x + part * dx, y + part * dy])
    if (off < best.off)
      best = { off, along: walked + part * length, side: dx * (spot[1] - y) > dy * (spot[0] - x) ? 1 : 0 }
    walked += length
  }
  return best
}

interface Address {
  city: string
  district: string
  address: string
}

/** In the city a street and a number, in the country the village. */
export function addressAt(point: readonly [number, number]): Address {
  const spot = inMetres(point)
  const city = nearest(cities, spot).name
  if (Math.max(...spot.map(Math.abs)) > 12_000) return { city, district: '', address: '' }
  const district = nearest(
    places.filter(({ kind }) => kind === 'town'),
    spot,
  ).name
  const [closest] = streets
    .filter(({ rank }) => rank === 2)
    .map(each => ({ name: each.name, ...reach(each, spot) }))
    .sort((a, b) => a.off - b.off)
  if (closest && closest.off < 400)
    return {
      city,
      district,
      address: `${closest.name} ${2 * Math.round(closest.along / 80) + 1 + closest.side} 号`,
    }
  const village = nearest(
    places.filter(({ kind }) => kind === 'village'),
    spot,
  )
  const off = apart(village.at, spot)
  return { city, district, address: off < 1500 ? `${village.name} ${1 + Math.round(off / 150)} 组` : '' }
}

/** A place or a street by its name, or by the beginning of an address. */
export function find(text: string): LngLat | undefined {
  const wanted = text.trim()
  if (!wanted) return undefined
  const all = [
    ...places.map(({ name, at }) => ({ name, at })),
    ...streets.map(({ name, way }) => ({ name, at: way[way.length >> 1]! })),
    ...cities.map(({ name, at }) => ({ name, at })),
  ]
  const found = all.find(({ name }) => name.includes(wanted)) ?? all.find(({ name }) => wanted.includes(name))
  return found && onMap(found.at)
}
