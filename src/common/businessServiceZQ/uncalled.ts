import { codeText, same, type CodeLike } from '@/common/code'
import { autoZQHttpRequest } from '@/common/deviceHttpService'
import { autoHttpRequest, get, post, put, withQuery } from '@/common/httpServiceZQ'
import { wmqRequest } from '@/common/into/wmqApi'
import { formatDate } from '@/common/public/dates'
import { done, type Result } from '@/common/result'
import { personInfo, reqToken, takeOver, type Granted } from '@/common/session'
import { read, write } from '@/common/storage'
import { today } from '@/platform/clock'
import { getEnvironment } from '@/platform/environment'
import { send } from '@/platform/http'
import { toast } from '@/platform/ui'
import { settings } from '@/settings'
import { modifyPhoneNumber, registOutPerson } from './account'
import { asks, type PlanQueryItem } from './queries'

// Functions that wait for their page.

interface Registration {
  phoneNumber: string
  password: string
  name: string
  idNumber2: string
  [member: string]: unknown
}

/** Registers an outside person, signs in and binds this phone. The last step may fail without harm. */
export async function beginRegist(record: Registration): Promise<Result<'home'>> {
  const { phoneNumber, password, name, idNumber2: idNumber } = record
  const steps = [
    () => registOutPerson(record),
    () => reqToken({ account: phoneNumber, password }),
    () => modifyPhoneNumber(idNumber, name, phoneNumber, ''),
  ]
  for (const step of steps) {
    const reply = await step()
    if (!reply.success) return reply
  }
  await autoHttpRequest(false, 'user/device_code/', { deviceCode: read('deviceCodeNew'), idNumber }, 'PUT')
  return done('home')
}

/** Takes the signed-in person into the team and group of a scanned text, "team,group". */
export async function outWorkers(text: string): Promise<Result<unknown>> {
  const [teamId, groupId] = text.split(',')
  const reply = await autoHttpRequest(false, 'out_workers', { personId: personInfo()?.id, teamId, groupId })
  if (reply.success) toast('人员添加成功')
  return reply
}

/** A failure is told in the same place, in a sentence. */
const isBindingCode = (text: string) => /^[!-~]+$/.test(text) && text !== 'nameCodeException'

/** Turns the identity platform's data into a token. An account that is not bound yet leaves its binding code. */
export async function reqTokenByXKPData(data: object): Promise<Result<unknown>> {
  const reply = await autoZQHttpRequest<Granted & { message?: string }>(
    false,
    '/commons-oauth/xkp/data/_convert/_jov',
    {
      ...data,
      client_id: settings.client.id,
      client_secret: settings.client.secret,
      deviceCode: read('deviceCodeNew'),
      ...(read('noDevice') !== true && { isValid: true }),
    },
    'POST',
    { anonymous: true },
  )
  if (reply.success && reply.data.access_token) await takeOver(reply.data)
  else {
    const code = (reply.success ? reply.data.message : reply.message) ?? ''
    if (isBindingCode(code)) await write('nameCode', code)
  }
  return reply
}

const pools = ['INACTIVE', 'FREELY', 'WORKING', 'FORBIDDEN', 'RETIRED']
export const getZQPool = (state: CodeLike): string =>
  pools.includes(codeText(state)) ? `${codeText(state)}.png` : ''

export const getEquips = (
  planId: string,
): Promise<Result<{ code?: CodeLike; result?: Record<string, unknown>[] }>> =>
  get(`/quv-gis/gis/plan/equips/${encodeURIComponent(planId)}`, {}, { loading: true })

/** 1 inside the enterprise platform, else 0. */
export const getJOVType = (): 0 | 1 => (getEnvironment() === 'WX' ? 1 : 0)
export const getJOVVersion = (): string => '1.5.5'
export const getAgentid = (): string => settings.agentId

/** The address of a position, asked of an outside service. */
export async function getLocationContent(longitude: number, latitude: number): Promise<string | undefined> {
  const { address, key } = settings.reverseGeocoding
  const location = `${longitude},${latitude}`
  const url = withQuery(address, { location, key, radius: 100, extensions: 'all' })
  const answer = await send({ method: 'GET', url })
  const body = answer.answered ? (answer.body as { regeocode?: { formatted_address?: string } } | null) : null
  return body?.regeocode?.formatted_address
}

export const getPersonInfo = asks<Record<string, unknown>, [string]>(
  '/quv-otp/persons/_qr_code/qrCode',
  qrCode => ({
    qrCode,
  }),
)
export const getRequestData = <T>(path: string): Promise<Result<T>> => get<T>(path)

/** Of the items of one plan only the last stays. */
export const removalDuplicatePlan = (items: PlanQueryItem[]): PlanQueryItem[] =>
  items.filter((item, at) => !items.slice(at + 1).some(later => later.plan.id === item.plan.id))

export const checkInTeam = ({ plan, workers = [] }: PlanQueryItem): boolean =>
  [plan.directorId, ...workers.map(worker => worker.personId)].some(id => same(id, personInfo()?.id))

const ofTicket = (ticketId: string, what: string) =>
  `/quv-pla/tickets/${encodeURIComponent(ticketId)}/${what}`
const date = () => formatDate(today())

export const getGroundwire = (ticketId: string) => get(ofTicket(ticketId, '_groundwire'))
export const getGroundwireStatus = (day: string, ticketId: string) =>
  get(ofTicket(ticketId, '_groundwire_status'), { date: day, noErrorMessage: '1' })
export const getGroundLocation = (ticketId: string) => get(ofTicket(ticketId, '_location'))
export const getTower = (ticketId: string) => get(ofTicket(ticketId, '_tower'))
export const getPole = (code: string) => get(`/quv-pla/vtrs/${encodeURIComponent(code)}/_get`)

const told = async (text: string, sending: Promise<Result<unknown>>) => {
  const reply = await sending
  if (reply.success) toast(text)
  return reply
}
export const installGround = (body: object, ticketId: string, secondId: string) =>
  told(
    '绑定成功',
    post(ofTicket(ticketId, `${encodeURIComponent(secondId)}/_install`), { ...body }, { loading: true }),
  )
export const groundWiresDemolition = (body: object, ticketId: string) =>
  told(
    '拆除成功',
    put(
      withQuery(ofTicket(ticketId, 'groundwires/_demolition'), { date: date() }),
      { ...body },
      { loading: true },
    ),
  )
export const groundWiresAbolish = (ticketId: string, secondId: string) =>
  told(
    '取消绑定',
    post(withQuery(ofTicket(ticketId, `abolish/${encodeURIComponent(secondId)}`), { date: date() })),
  )

export async function checkIsElectroscope(applianceId: string): Promise<boolean> {
  const reply = await wmqRequest.get<{ categoryName?: string }>('/wmq/api/appliance/getAppliance', {
    applianceId,
  })
  return reply.success && reply.data?.categoryName === '验电器'
}
