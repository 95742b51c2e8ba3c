import type * as GeoJSON from 'geojson'
import {
  addProtocol,
  LngLatBounds,
  Map as GlMap,
  setWorkerUrl,
  type GeoJSONSource,
  type LngLatLike,
  type StyleSpecification,
} from 'maplibre-gl'
import 'maplibre-gl/dist/maplibre-gl.css'
// An app without a network serves everything itself, and keeps only what is named as a script.
import worker from 'maplibre-gl/dist/maplibre-gl-worker.mjs?worker&url'
import { mapPoint, type MapPoint } from '@/common/util/geography'
import { platformName } from '@/platform/environment'
import { download } from '@/platform/http'
import { markLook, ringAround, type MapCircle, type MapLine, type MapMark, type MarkLook } from './marks'
import { arrow, pictureFor, sharpness } from './pictures'

setWorkerUrl(worker)

// A phone's container fetches for the page alone, past the web's rules about other sites. A map asks for its streets from
// beside the page: by such an address it lets the page ask.
const byPage = 'page-'
if (platformName() !== 'web')
  for (const scheme of ['http', 'https'])
    addProtocol(byPage + scheme, async ({ url, type }) => {
      const answer = await download({ url: url.slice(byPage.length) })
      if (!answer.answered || answer.status !== 200) throw new Error(`No map data from ${url}`)
      const { file } = answer
      const data = type === 'json' ? (JSON.parse(await file.text()) as object) : await file.arrayBuffer()
      return { data }
    })
const askedFor = (url: string) => ({
  url: platformName() !== 'web' && url.startsWith('http') ? byPage + url : url,
})

/** What lies on the map, whichever map that is. */
interface Drawn {
  marks: readonly MapMark[]
  lines: readonly MapLine[]
  circle?: MapCircle
}
interface Hears {
  /** By the user, or by the page alone. */
  moved: (center: MapPoint, byHand: boolean) => void
  /** The marks under the finger, the nearest first; none on the bare map. */
  tapped: (at: MapPoint, marks: string[]) => void
}
export interface MapHandle {
  draw: (drawn: Partial<Drawn>) => void
  goTo: (center: MapPoint, zoom?: number, byHand?: boolean) => void
  /** So many pixels at its edges are covered: what was in the middle stays in the middle of the rest. */
  cover: (edges: { bottom: number; right: number }) => void
  /** Brings all of them into view. */
  fit: (points: readonly MapPoint[]) => void
  setStyle: (style: StyleSpecification) => void
  remove: () => void
}

const plain: StyleSpecification = {
  version: 8,
  sources: {},
  layers: [{ id: 'ground', type: 'background', paint: { 'background-color': '#eef1f3' } }],
}

type Feature = GeoJSON.Feature
const feature = (geometry: GeoJSON.Geometry, properties: GeoJSON.GeoJsonProperties = {}): Feature => ({
  type: 'Feature',
  geometry,
  properties,
})
const asPosition = ([longitude, latitude]: MapPoint): [number, number] => [longitude, latitude]

const featuresOf = {
  circle: (circle?: MapCircle) =>
    circle ? [feature({ type: 'Polygon', coordinates: [ringAround(circle).map(asPosition)] })] : [],
  lines: (lines: readonly MapLine[]) =>
    lines
      .filter(({ points }) => points.length > 1)
      .map(({ points, arrows }) =>
        feature({ type: 'LineString', coordinates: points.map(asPosition) }, { arrows: !!arrows }),
      ),
  marks: (marks: readonly MapMark[]) =>
    marks.map(({ id, at, look, label = '' }) =>
      feature(
        { type: 'Point', coordinates: asPosition(at) },
        {
          id,
          label,
          look: markLook(look),
          anchor: look.shape !== 'badge' ? 'center' : look.hangs ? 'top' : 'bottom',
        },
      ),
    ),
}

/** One layer for all marks: a layer for each would cost a frame's time with a few hundred. */
function addLayers(map: GlMap, drawn: Drawn): void {
  const add = (id: string, features: Feature[]) =>
    map.addSource(id, { type: 'geojson', data: { type: 'FeatureCollection', features } })
  const blue = getComputedStyle(document.documentElement).getPropertyValue('--brand').trim()
  add('drawn circle', featuresOf.circle(drawn.circle))
  add('drawn lines', featuresOf.lines(drawn.lines))
  add('drawn marks', featuresOf.marks(drawn.marks))
  const round = { 'line-cap': 'round', 'line-join': 'round' } as const
  map.addLayer({
    id: 'circle',
    source: 'drawn circle',
    type: 'fill',
    paint: { 'fill-color': blue, 'fill-opacity': 0.07 },
  })
  map.addLayer({
    id: 'circle edge',
    source: 'drawn circle',
    type: 'line',
    paint: { 'line-color': blue, 'line-width': 1.5, 'line-dasharray': [4, 3] },
  })
  map.addLayer({
    id: 'line edge',
    source: 'drawn lines',
    type: 'line',
    layout: round,
    paint: { 'line-color': '#fff', 'line-width': 8 },
  })
  map.addLayer({
    id: 'lines',
    source: 'drawn lines',
    type: 'line',
    layout: round,
    paint: { 'line-color': blue, 'line-width': 5 },
  })
  map.addLayer({
    id: 'arrows',
    source: 'drawn lines',
    type: 'symbol',
    filter: ['get', 'arrows'],
    layout: {
      'symbol-placement': 'line',
      'symbol-spacing': 80,
      'icon-image': 'arrow',
      'icon-allow-overlap': true,
    },
  })
  // Placed after the marks, below: no name covers a badge.
  map.addLayer({
    id: 'labels',
    source: 'drawn marks',
    type: 'symbol',
    filter: ['!=', ['get', 'label'], ''],
    layout: {
      'text-field': ['get', 'label'],
      'text-font': ['sans-serif'],
      'text-size': 13,
      'text-anchor': 'top',
      'text-offset': [0, 0.3],
      'text-padding': 0,
      'text-max-width': 12,
    },
    paint: { 'text-color': '#1c2430', 'text-halo-color': '#fff', 'text-halo-width': 1.6 },
  })
  map.addLayer({
    id: 'marks',
    source: 'drawn marks',
    type: 'symbol',
    layout: {
      'icon-image': ['get', 'look'],
      'icon-anchor': ['get', 'anchor'],
      'icon-allow-overlap': true,
      'icon-padding': 0,
      // The last one lies on top.
      'symbol-z-order': 'source',
    },
  })
}

/** A finger in a glove meets a mark from so many pixels away. */
const reach = 14

export function createMap(
  container: HTMLElement,
  start: { center: MapPoint; zoom: number },
  style: StyleSpecification | undefined,
  hears: Hears,
): MapHandle {
  const drawn: Drawn = { marks: [], lines: [] }
  const map = new GlMap({
    container,
    style: style ?? plain,
    center: asPosition(start.center),
    zoom: start.zoom,
    minZoom: 4,
    maxZoom: 18.5,
    dragRotate: false,
    touchPitch: false,
    pitchWithRotate: false,
    // What the map's data ask for stands there by itself.
    attributionControl: { compact: true, customAttribution: [] },
    fadeDuration: 150,
    localIdeographFontFamily: 'sans-serif',
    transformRequest: askedFor,
    locale: { 'Map.Title': '地图' },
  })
  map.touchZoomRotate.disableRotation()
  map.setMissingStyleImageResolver(id => {
    if (map.hasImage(id)) return
    if (id === 'arrow') map.addImage(id, arrow(), { pixelRatio: sharpness })
    if (id.startsWith('{'))
      map.addImage(id, pictureFor(JSON.parse(id) as MarkLook), { pixelRatio: sharpness })
  })
  map.on('style.load', () => addLayers(map, drawn))

  let center = map.getCenter()
  map.on('moveend', event => {
    const { lng, lat } = map.getCenter()
    // A page that comes back into view has its size changed, not its place.
    if (Math.abs(lng - center.lng) + Math.abs(lat - center.lat) < 1e-7) return
    center = map.getCenter()
    hears.moved(mapPoint(lng, lat), !!(event.originalEvent || 'byHand' in event))
  })
  map.on('click', ({ point: { x, y }, lngLat }) => {
    const found = map.getLayer('marks')
      ? map.queryRenderedFeatures(
          [
            [x - reach, y - reach],
            [x + reach, y + reach],
          ],
          { layers: ['marks'] },
        )
      : []
    const off = ({ geometry }: Feature) => {
      const place = map.project((geometry as GeoJSON.Point).coordinates as LngLatLike)
      return Math.hypot(place.x - x, place.y - y)
    }
    const ids = found.sort((a, b) => off(a) - off(b)).map(({ properties }) => String(properties.id))
    hears.tapped(mapPoint(lngLat.lng, lngLat.lat), [...new Set(ids)])
  })

  /** They stay in view until the user moves the map. */
  let fitted: readonly MapPoint[] = []
  map.on('movestart', event => event.originalEvent && (fitted = []))
  function fit(points: readonly MapPoint[]): void {
    fitted = points
    if (!points.length) return
    const bounds = points.reduce((all, at) => all.extend(asPosition(at)), new LngLatBounds())
    // Beside the outermost point its label needs room, too.
    const padding = { top: 90, bottom: 40, left: 72, right: 72 }
    // On the way through other scales it would draw what nobody looks at.
    map.fitBounds(bounds, { padding, maxZoom: 16, duration: map.loaded() ? 400 : 0 })
  }

  const show = (source: string, features: Feature[]) =>
    map.getSource<GeoJSONSource>(source)?.setData({ type: 'FeatureCollection', features })
  return {
    draw(changes) {
      Object.assign(drawn, changes)
      if ('circle' in changes) show('drawn circle', featuresOf.circle(drawn.circle))
      if (changes.lines) show('drawn lines', featuresOf.lines(drawn.lines))
      if (changes.marks) show('drawn marks', featuresOf.marks(drawn.marks))
    },
    goTo(to, zoom = map.getZoom(), byHand = false) {
      fitted = []
      map.easeTo({ center: asPosition(to), zoom, duration: 400 }, byHand ? { byHand } : {})
    },
    cover(edges) {
      if (!fitted.length) return void map.easeTo({ padding: edges, duration: map.loaded() ? 250 : 0 })
      map.setPadding(edges)
      fit(fitted)
    },
    fit,
    setStyle: next => void map.setStyle(next, { diff: false }),
    remove: () => map.remove(),
  }
}
