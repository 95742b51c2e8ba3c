import type { PlanQueryItem } from '@/common/businessServiceZQ/queries'
import { daysUnderWay, withQueue } from '@/common/businessServiceZQ/queuedDay'
import { same } from '@/common/code'
import { askDeviceServer } from '@/common/deviceHttpService'
import { emit } from '@/common/events'
import { get, versionText, withQuery, type Options } from '@/common/httpServiceZQ'
import { reached } from '@/common/operation'
import { dealZqTime, formatDate } from '@/common/public/dates'
import type { DailyPlan } from '@/common/records'
import { done, foundOf, type Result } from '@/common/result'
import { personInfo } from '@/common/session'
import { useSend } from '@/composables/useSend'
import { today } from '@/platform/clock'
import { queryJson } from '@/platform/pages'
import { within } from '@/platform/patience'
import { ask, toast } from '@/platform/ui'
import { getWearers, isRecorded, stopDevices, teamOf } from './team'
import { devicesOf, getDevice, type PersonDevices, type SafeDevice } from './wearables'

/** By what a director's plans are found. */
interface Director {
  id?: string
  name?: string
  organizationId?: string
}

interface FullPerson {
  person?: { name?: string }
  organization?: { id?: string }
  team?: { id?: string }
  group?: { id?: string }
}

/** Nothing for somebody who is gone. */
async function getUserInfoById(personId: string, loading = true): Promise<Result<Director | undefined>> {
  const path = withQuery('/quv-otp/extra/full_worker_persons/personId', { personId })
  const reply = foundOf(await get<FullPerson | null>(path, {}, { loading, quiet: true }))
  if (reply.success) {
    const { person, organization, team, group } = reply.data
    return done({ id: personId, name: person?.name, organizationId: (organization ?? team ?? group)?.id })
  }
  const isGone = (reply.body as { code?: string } | undefined)?.code === 'BUS/PERSON_NOT_FOUND'
  return isGone ? done(undefined) : reply
}

/** The plans of today that a person directs, without those whose end waits on this phone. */
async function getDailyPlansByUser(
  person: Director,
  states: string,
  options?: Options & { loading?: boolean },
): Promise<Result<PlanQueryItem[]>> {
  const path = withQuery('/quv-pla/extra/plans/_query', {
    page: 1,
    size: 10,
    directorName: person.name,
    period: dealZqTime(formatDate(today())),
    states,
    periodType: 'DAILY',
    groundwireMode: 0,
    produceDeviceMode: 0,
    groupMode: 1,
    groupId: person.organizationId,
  })
  const reply = await get<{ items?: PlanQueryItem[] }>(path, {}, { loading: true, ...options })
  if (!reply.success) return reply
  // Others may have the same name.
  const own = (reply.data?.items ?? []).filter(({ plan }) => same(plan.directorId, person.id))
  return done(own.filter(({ plan }) => withQueue(plan).state !== 'COMPLETED'))
}

const toldLong = { duration: 10_000 }
const freed = '当前设备已解绑，请妥善保管并充电！'
const underWay = 'WORKING,FINISHED'

/** The server frees the person's own device and gives away any other: who has it by now is asked just before. */
async function toggle(
  deviceId: string,
  personId: string,
  holder: string | undefined,
  told: string,
): Promise<void> {
  const device = await getDevice(deviceId, true)
  if (!device.success) return toast(`操作失败。${device.message}`, toldLong)
  if (!same(device.data.receiver, holder))
    return toast('设备的领用人已变更，操作已取消。', { ...toldLong, icon: 'fail' })
  const path = `/services/device/bindDevice/${encodeURIComponent(deviceId)}/${encodeURIComponent(personId)}`
  const frees = same(holder, personId)
  const ask = () => getDevice(deviceId, true)
  const isReached = ({ receiver }: SafeDevice) => frees === !same(receiver, personId)
  const send = () => askDeviceServer(false, path, {}, 'POST')
  await useSend(() => ({
    mask: '加载中',
    async send() {
      const reply = await send()
      const now = reply.success ? await ask() : reply
      // A request that the network repeats takes back what its first copy did.
      return now.success && !isReached(now.data) ? send() : reply
    },
    ...reached(ask, isReached),
    then(reply) {
      toast(`${reply?.message ?? (frees ? '解绑成功' : '绑定成功')}！${told}`, toldLong)
      emit('updateHomeDailyData')
    },
    refused: ({ why, message }) => void (why === 'refused' && toast(message, { ...toldLong, icon: 'fail' })),
  }))()
}

/** Binds a scanned wearable device to the user, or frees the user's own. Nobody loses a device during work. */
export async function scanDeviceCode(scanned: string): Promise<void> {
  const code = scanned.replace(/[\s()]+/, '')
  if (queryJson<{ devType?: string }>(code)?.devType === 'helmet')
    return toast('该安全帽请在作业计划的“扫描绑定”中绑定', toldLong)
  const found = await getDevice(code, true)
  if (!found.success)
    return toast(`绑定失败。${found.message}。二维码信息：${code}。${versionText}`, toldLong)
  const { deviceId, receiver, isOnline, electricity } = found.data
  const me = personInfo()
  if (!me) return
  if (same(receiver, me.id)) {
    const content = '请确认是否解绑设备，解绑后请妥善保管并充电。作业中请勿解绑。'
    if (!(await ask({ title: '解绑设备', content, confirmText: '解绑' }))) return
    const organizationId = me.organizationId ?? me.groupId ?? me.teamId
    const work = await getDailyPlansByUser({ id: me.id, name: me.name, organizationId }, underWay)
    if (!work.success) return
    if (work.data.length) return toast('解绑失败。您有未收工的作业，不可进行解绑。', toldLong)
    return toggle(deviceId, me.id, receiver, freed)
  }
  if (receiver) {
    const holder = await getUserInfoById(receiver)
    if (!holder.success) return toast(`绑定失败。无法确认设备的领用人。${holder.message}`, toldLong)
    const work = holder.data ? await getDailyPlansByUser(holder.data, underWay) : done([])
    if (!work.success) return
    if (work.data.length)
      return toast('绑定失败。当前设备正在被其它人使用，并且使用者有未收工的作业，不可进行绑定。', toldLong)
  }
  const told = isOnline
    ? `电量${electricity}%。设备已启用，已开展远程监控，注意保护个人隐私，离开工作场所后请取下设备！`
    : '设备已离线，请确认设备运行状态。如您已在充电，开始应用后请注意个人隐私，离开工作场所后请取下设备。'
  await toggle(deviceId, me.id, receiver, told)
}

/** All devices stop. The director's are freed, unless other work still needs them. */
async function endDevices(plan: DailyPlan, wearers: PersonDevices[]): Promise<void> {
  const { id, directorId = '', period = '' } = plan
  // What was begun on an earlier day may have been forgotten.
  const others = daysUnderWay().filter(day => !same(day.id, id) && (day.period ?? '') >= period)
  const needed = others.flatMap(teamOf)
  const isNeeded = ({ personId }: PersonDevices) => needed.some(id => same(id, personId))
  stopDevices(wearers.filter(wearer => !isNeeded(wearer)))
  const devices = devicesOf(wearers, directorId)
  if (!devices.length) return
  // The end of work may wait on the phone just because the server is silent: no mask holds anybody up.
  const person = await getUserInfoById(directorId, false)
  const plans =
    person.success && person.data
      ? await getDailyPlansByUser(person.data, `NOT_STARTED,${underWay}`, { quiet: true, loading: false })
      : undefined
  const isKnown = plans?.success
  const waits = isKnown && plans.data.some(({ plan }) => plan.state === 'NOT_STARTED')
  // Of work that still runs since yesterday only the phone knows.
  const isAtWork = isKnown && (plans.data.length > 0 || others.some(day => same(day.directorId, directorId)))
  if (isAtWork && !waits) return
  const content = waits
    ? '当前负责人今日仍有未开工作业，请确认是否解绑设备。解绑后请妥善保管并充电。'
    : '设备自动解绑失败，请确认是否解绑'
  const asks = waits || !isKnown
  if (asks && !(await ask({ title: '是否解绑设备？', content, confirmText: '解绑' }))) return
  // Who hands them back all the same isn't recorded any more.
  stopDevices(wearers.filter(wearer => same(wearer.personId, directorId) && isNeeded(wearer)))
  const free = async () => {
    for (const { deviceId } of devices) await toggle(deviceId, directorId, directorId, freed)
  }
  await within(2000, free(), undefined)
}

/** After work. The page waits for the device server for 5 seconds at most, and the rest goes on behind it. */
export async function autoUnBindDevice(plan: DailyPlan): Promise<void> {
  const problem = `设备自动解绑失败，请扫码解绑${isRecorded(plan) ? '，并至设备详情页手动关闭录像' : ''}`
  const asked = getWearers(plan, problem)
  const ending = asked.then(wearers => endDevices(plan, wearers))
  if (await within(3000, asked, undefined)) await ending
}
