import { remoteSource } from '@/areas/inspections/kinds'
import { havePower } from '@/common/businessServiceZQ/permissions'
import { getCurrentUrl, getDomaiName, getToken } from '@/common/httpServiceZQ'
import { mediaTypes, type MediaItem } from '@/common/media'
import { formatDate, getAfterDate } from '@/common/public/dates'
import type { DailyPlan } from '@/common/records'
import { personInfo } from '@/common/session'
import { savePhotoToSSP } from '@/common/util/album'
import { getPosition } from '@/common/util/positions'
import { now, today } from '@/platform/clock'
import { hasMonitor, openMonitor, type Captured } from '@/platform/monitor'
import type { PageHandle } from '@/platform/pages'
import { busy, toast } from '@/platform/ui'
import { settings } from '@/settings'
import { checkIsNeedAddHistory, goOnWith, videoInspection, type Watched } from './remoteInspection'
import { getDevice, reachOf, type DeviceRow, type SafeDevice, type SmartCamera } from './wearables'

/** What the player page is opened with. */
export interface VideoParams extends Watched {
  user?: string
  username: string
  /** Where the viewer is; null when that could not be found out. */
  address: string | null
  uuid: string
  sipCode?: string
  /** Two minutes, and no inspection. */
  limit: boolean
  /** That somebody looks is filed as an inspection. */
  uploadImg: boolean
}

const toldLong = { duration: 5000 }
const offline = '设备已离线，请与现场工作负责人联系。'
const viewer = () => ({ user: personInfo()?.id, username: personInfo()?.name ?? '' })

const brokerAddress = () => {
  const { host, otherHost, otherDomain } = settings.videoBroker
  const isOther = !!otherDomain && getDomaiName().indexOf(otherDomain) > 0
  return isOther ? `wss://${otherHost}:58890/mqtt` : `tcp://${host}:1883`
}

const monitorOptions = (device: SafeDevice, params: VideoParams) => ({
  user: params.user,
  username: params.username,
  address: params.address,
  uuid: params.uuid,
  workId: params.planId ?? '',
  baseUrl: getCurrentUrl(),
  mqttAddress: brokerAddress(),
  isQuv: true,
  imei: (device.versionCode ?? 0) > 30 ? device.imei : '',
  token: getToken(),
  object: params.planId ? encodeURIComponent(JSON.stringify(videoInspection(params))) : '',
  // Without a plan the monitor has nothing to file.
  isDebug: params.uploadImg || !params.planId,
  singalRange: '-90,-105,2',
  isLightCtrl: false,
  bsVisible: false,
  showRetryTip: true,
  retryInterval: 3000,
  retryCount: 3,
  retryTipDescribe: '网络原因导致视频履责记录生成失败：',
  imgRetryTipDescribe: '网络原因导致视频履责记录生成失败：file upload fail ',
  uploadReportTime: 3,
  showWaterMaker: false,
  limitTime: params.limit ? 120_000 : 0,
})

/** Pictures and recordings go to the album; then each opens the page that the viewer has chosen for it, one by one. */
async function takeCaptured(
  page: PageHandle,
  { planId, user, username, address }: VideoParams,
  items: (Captured & { filePath?: string })[],
): Promise<void> {
  for (const { filePath, fileType, type, address: place } of items) {
    const item: MediaItem = {
      type: fileType === 2 ? mediaTypes.video : mediaTypes.albumPhoto,
      time: formatDate(today(), 'yyyy-MM-dd HH:mm'),
      imgId: String(now()),
      deadTime: getAfterDate(30),
      personName: username,
      personId: user,
      address: address ?? '',
      filePath,
      InspectionSource: remoteSource,
    }
    if (filePath) await savePhotoToSSP([item])
    if (type === 0 || type === 1) await goOnWith(page, type, planId, { ...item, address: place })
  }
}

/** The device may have gone off since the list was loaded. */
async function show(page: PageHandle, params: VideoParams): Promise<void> {
  const found = await getDevice(params.uuid, true)
  if (!found.success && found.why !== 'refused') return
  if (!found.success || !found.data.isOnline) return toast(offline, toldLong)
  const device = found.data
  const param = { ...params, sipCode: device.sipCode }
  if (!hasMonitor()) return void page.open('pages/comm/gbplayer', { param })
  await openMonitor(monitorOptions(device, param), items => takeCaptured(page, param, items))
}

/** Why the live picture can't be watched. */
function problemOf(
  device: Partial<SmartCamera> | undefined,
  plan: DeviceRow['plan'],
  day: DailyPlan | undefined,
): string | undefined {
  if (!havePower('CAMARASCENE:VIEW')) return '当前用户无查看视频权限。'
  if (day?.state === 'NOT_STARTED') return '当前计划未开工，不可进行远程监控！'
  if (day?.state === 'COMPLETED') return '当前计划已收工，不可进行远程监控！'
  // Somebody else may have the device by now.
  if (!plan.hasBindDevice || device?.hasBind === false) return '设备已解绑，请与现场工作负责人联系。'
  const reach = reachOf(device)
  if (reach === 'weak') return '设备因现场4G信号弱导致离线，请稍后再试。'
  return reach === 'offline' ? offline : undefined
}

let asked = -Infinity

/** Opens the live picture of a plan's device: nobody gets there without these checks. */
export async function playVideo(
  page: PageHandle,
  device: Partial<SmartCamera> | undefined,
  plan: DeviceRow['plan'],
  day: DailyPlan | undefined,
  limit = false,
): Promise<void> {
  if (now() - asked < 1000) return
  asked = now()
  const problem = problemOf(device, plan, day)
  if (problem) return toast(problem, toldLong)
  const here = await busy('加载中...', getPosition)
  if (!here.success) toast('定位获取失败，请稍后再试')
  if (!device?.deviceId || !day) return
  await show(page, {
    ...viewer(),
    location: day.location,
    speciality: day.speciality,
    coverGroupId: plan.groupId,
    coverGroupName: plan.groupName,
    coverGroupPath: plan.groupPath as string | undefined,
    planId: day.id,
    address: here.success ? here.data.location : null,
    uuid: device.deviceId,
    limit,
    uploadImg: await busy('加载中...', () => checkIsNeedAddHistory(day.id)),
  })
}

/** Supervisors watch the devices of chosen persons, whatever these work on: nothing is filed. */
export const playVideoByAdmin = (page: PageHandle, { deviceId }: SafeDevice): Promise<void> =>
  show(page, { ...viewer(), address: '', uuid: deviceId, limit: false, uploadImg: false })
