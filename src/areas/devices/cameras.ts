import type { PlanCamera } from '@/common/businessServiceZQ/equipment'
import { codeText, type Code } from '@/common/code'
import { askDeviceServer } from '@/common/deviceHttpService'
import { get, withQuery } from '@/common/httpServiceZQ'
import { done, type Result } from '@/common/result'
import type { Next, Rows } from '@/composables/usePagedList'
import { settings } from '@/settings'

/** A fixed camera as the device server lists it. */
export interface VideoDeviceRecord {
  id: string
  deviceName?: string
  videoDeviceCode?: string
  stationName?: string
  deviceType?: Code
}

type Filter = 'departId' | 'stationName' | 'deviceName' | 'videoDeviceCode'
type CameraSearch = Record<Filter, string> & { deviceType: string }

export const cameraTypes: { value: string; name: string; filters: Filter[] }[] = [
  { value: '21', name: '布控球', filters: ['departId', 'deviceName', 'videoDeviceCode'] },
  {
    value: '55',
    name: 'Ostrel统一视频',
    filters: ['departId', 'stationName', 'deviceName', 'videoDeviceCode'],
  },
  { value: '28', name: '边缘计算装置', filters: ['deviceName', 'videoDeviceCode'] },
]
export const filtersOf = (type: string): Filter[] =>
  cameraTypes.find(each => each.value === type)?.filters ?? []

export async function loadCameras(
  search: CameraSearch,
  { page, size }: Next,
): Promise<Result<Rows<VideoDeviceRecord>>> {
  const { deviceType } = search
  const reply = await askDeviceServer<{ records?: VideoDeviceRecord[]; total?: number }>(
    false,
    '/cap/plaWorkVideo/list',
    {
      deviceType,
      status: '0,1',
      pageNo: page,
      pageSize: size,
      sort: 'name,Asc',
      ...Object.fromEntries(filtersOf(deviceType).map(name => [name, search[name].trim()])),
    },
    'GET',
  )
  if (!reply.success) return reply
  const { records = [], total = 0 } = reply.data.result ?? {}
  return done({ rows: records, total })
}

/** The power-supply companies of the cities. */
export async function loadCities(): Promise<{ value: string; name: string }[]> {
  const organizationId = settings.provinceOrganizationId
  const path = withQuery('/quv-otp/extra_organ_select/organizations/organizationId/children/code', {
    code: 'CODE_PLAN_CAMERA_ORG',
    classification: 'UNIT',
    organizationId,
    parentId: organizationId,
    sort: 'parentPath,sort',
    hierarchyType: 'MAIN',
    characters: 'POWER',
    includeSelf: 'true',
  })
  const reply = await get<{ id: string; name: string }[] | null>(path)
  return ((reply.success && reply.data) || [])
    .filter(({ id, name }) => id !== organizationId && name.includes('供电'))
    .map(({ id, name }) => ({ value: id, name }))
}

export const cameraOfPlan = (planId: string | undefined, device: VideoDeviceRecord): PlanCamera => ({
  planId,
  cameraId: device.id,
  cameraName: device.deviceName,
  cameraType: codeText(device.deviceType),
  sipCode: device.videoDeviceCode,
  dataSource: 'quv-app',
})
