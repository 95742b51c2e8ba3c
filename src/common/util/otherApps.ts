/*
 * Hands the user over to other apps: the sibling apps, a mini program, and map apps for showing a
 * place or planning a route. Each hand-over builds a link, tries to open it and falls back on a
 * message or a download when that fails. The map functions first let the user pick an app, then
 * build that app's link from places given as latitude, longitude and name.
 */
import { havePower } from '@/common/businessServiceZQ/permissions'
import { withQuery } from '@/common/httpServiceZQ/query'
import { signedInAccount } from '@/common/session'
import { openLink, openMiniProgram } from '@/platform/apps'
import { isApple } from '@/platform/environment'
import { actionSheet, ask, toast } from '@/platform/ui'
import { settings } from '@/settings'
import { inGcj02 } from './addresses'
import { getPosition, type Position } from './positions'

/** Opens a sibling app with the account, or offers to install it. */
async function openSibling(name: 'dpq' | 'lwt', way: string, question: string): Promise<void> {
  const { link, download, storePage } = settings.siblingApps[name]
  // The link is put together by hand, so the account is encoded here; an & in it would otherwise
  // start a new parameter.
  const user = encodeURIComponent(signedInAccount())
  if (await openLink(`${link}${way}?type=quv&user=${user}`)) return
  // On Apple devices the store page is preferred where one is configured; otherwise the download
  // address is opened.
  if (await ask({ content: question })) void openLink((isApple() && storePage) || download)
}
export const openDPQ = (): Promise<void> =>
  openSibling('dpq', '29001', '本机未检测到Velmar应急客户端，是否安装')
export const openLWT = (): Promise<void> =>
  openSibling('lwt', 'pods', '本机未检测到Velmar调度客户端，是否安装')

export const openOtherAppUrl = (link: string): Promise<boolean> => openLink(link)

export async function jumpSmallProgram(id: string): Promise<void> {
  if (!(await openMiniProgram(id))) toast('小程序跳转失败', { duration: 1500 })
}

interface MapTarget {
  /**
   * X is the longitude and Y the latitude. They may arrive as text or numbers and are converted
   * before use.
   */
  startingCoordinateX?: unknown
  startingCoordinateY?: unknown
  /** The servers' places are in the map service's own. */
  system?: Position['system']
  startingLocation?: string
  location?: string
}

interface Spot {
  lat: string | number
  lng: string | number
  name: string
}

/** The link of each map app; names and places are encoded. All coordinates are GCJ-02. */
const mapLinks: { name: string; link: (from: Spot, to: Spot) => string }[] = [
  {
    name: '腾讯地图',
    // This app takes a coordinate as one value with the latitude first, such as 28,112.
    link: (from, to) =>
      withQuery('qqmap://map/routeplan', {
        type: 'drive',
        from: from.name,
        fromcoord: `${from.lat},${from.lng}`,
        to: to.name,
        tocoord: `${to.lat},${to.lng}`,
        referer: settings.mapReferer,
      }),
  },
  {
    name: '百度地图',
    // Name and coordinate share one value, such as name:A|latlng:28,112. The coordinate type has
    // to be named so that the numbers are read as GCJ-02.
    link: (from, to) =>
      withQuery('baidumap://map/direction', {
        origin: `name:${from.name}|latlng:${from.lat},${from.lng}`,
        destination: `name:${to.name}|latlng:${to.lat},${to.lng}`,
        mode: 'driving',
        coord_type: 'gcj02',
      }),
  },
  {
    name: '高德地图',
    // The scheme depends on the platform, and on Android it also differs from the one used below
    // to show a place.
    link: (from, to) =>
      withQuery(`${isApple() ? 'iosamap' : 'amapuri'}://route/plan/`, {
        slat: from.lat,
        slon: from.lng,
        sname: from.name,
        dlat: to.lat,
        dlon: to.lng,
        dname: to.name,
        dev: 0,
        t: 0,
      }),
  },
]

/** Those that only show a place. */
const placeLinks: Record<string, (at: Spot) => string> = {
  // The keys double as the labels of the action sheet, and their order is the order shown.
  腾讯地图: ({ lat, lng }) =>
    withQuery('qqmap://map/geocoder', { coord: `${lat},${lng}`, referer: settings.mapReferer }),
  百度地图: ({ lat, lng, name }) =>
    withQuery('baidumap://map/marker', {
      location: `${lat},${lng}`,
      title: name,
      ...(isApple()
        ? { content: name, src: 'ios.baidu.openAPIdemo', coord_type: 'gcj02' }
        : { coord_type: 'gcj02', src: 'andr.baidu.openAPIdemo' }),
    }),
  高德地图: ({ lat, lng, name }) =>
    withQuery(`${isApple() ? 'iosamap' : 'androidamap'}://viewMap`, {
      sourceApplication: isApple() ? 'applicationName' : 'appname',
      poiname: name,
      lat,
      lon: lng,
      dev: 0,
    }),
}
/** Shows a place, in GCJ-02, in a map app. */
export async function showInMapApp(at: Spot): Promise<void> {
  // The sheet answers with an index into this same list, which leads back to the link.
  const names = Object.keys(placeLinks)
  const chosen = await actionSheet(names, '选择地图应用')
  if (chosen === undefined) return
  if (!(await openLink(placeLinks[names[chosen]!]!(at)))) toast('本机未安装指定的地图应用')
}

/** Plans the way to a work place in a map app. */
export async function openMapApp(target: MapTarget): Promise<void> {
  // Checked before anything else, so that without the permission neither the position is fetched
  // nor a map app offered.
  if (!havePower('COORDINATESCENE:VIEW')) return toast('当前用户无查看定位权限')
  const { startingCoordinateX, startingCoordinateY, system = 'map service' } = target
  // Missing values, empty text and the number 0 all count as no location.
  if (!startingCoordinateX || !startingCoordinateY) return toast('无定位信息')
  const here = await getPosition()
  if (!here.success) return toast('定位失败！')
  const chosen = await actionSheet(mapLinks.map(({ name }) => name))
  // Index 0 is a valid choice, so cancelling is recognised by undefined.
  const map = chosen === undefined ? undefined : mapLinks[chosen]
  if (!map) return
  const from = { lat: here.data.latitude, lng: here.data.longitude, name: here.data.location }
  // The target is converted after an app was chosen, so a cancelled sheet costs no conversion. The
  // result has the longitude first, while the links want the values by name.
  const [lng, lat] = await inGcj02({
    longitude: Number(startingCoordinateX),
    latitude: Number(startingCoordinateY),
    system,
  })
  const to = { lat, lng, name: target.startingLocation || target.location || '' }
  // If the app doesn't open, its configured download is tried, looked up by the same name as in
  // the sheet; the message appears when that fails as well.
  if (await openLink(map.link(from, to))) return
  if (!(await openLink(settings.mapDownloads[map.name] ?? ''))) toast(`本机未安装${map.name}`)
}
