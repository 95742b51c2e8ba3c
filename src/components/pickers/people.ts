import { autoZQHttpRequest } from '@/common/deviceHttpService'
import { withQuery } from '@/common/httpServiceZQ/query'
import { getNetStateIsOffline_sync } from '@/common/locationSaveHelper/network'
import type { PersonPickItem } from '@/common/records'
import { groupBy } from '@/common/public/lists'
import { done, gotNoAnswer, type Result } from '@/common/result'
import { personInfo } from '@/common/session'
import { write } from '@/common/storage'
import { scanCode } from '@/platform/scan'
import { toast } from '@/platform/ui'
import { getAllRows, getRows } from '@/composables/getRows'
import type { Next, Rows } from '@/composables/usePagedList'

/** What a page gets of a chosen person. */
export interface PickedPerson {
  id: string
  name: string
  specialities?: string[]
  groupId: string
  /** Spelt as the records spell it. */
  guroupName: string
  isFzr: boolean
  path: string
  pathName: string
  all: PersonPickItem
}

export const idOf = (item: PersonPickItem): string => item.person?.id ?? item.id ?? item.personId ?? ''
const nameOf = (item: PersonPickItem) => item.person?.name ?? item.name ?? item.personName ?? ''

export function getNewItem(item: PersonPickItem): PickedPerson {
  const qualified = item.tctps?.flatMap(tctp => tctp.specialities ?? [])
  return {
    id: idOf(item),
    name: nameOf(item),
    specialities: qualified?.length ? [...new Set(qualified)] : item.specialities,
    groupId: item.worker?.groupId ?? '',
    guroupName: item.worker?.groupName ?? '',
    isFzr: item.tctpTitles?.includes('DIRECTOR') ?? false,
    path: item.path ?? '',
    pathName: item.pathName ?? '',
    all: item,
  }
}

export function personText(item: PersonPickItem): { name: string; note: string } {
  const left = (item.expiringDate ?? 0) > 0 ? `[剩余${item.expiringDate}天]` : ''
  if (item.personName) return { name: item.personName + left, note: item.personGroupPathName ?? '' }
  if (item.person) {
    const path = item.worker?.organizationPathName?.split('/') ?? []
    const place = (path.length > 2 ? path.slice(2) : path).join('/')
    return { name: item.person.name + left, note: `${item.person.userAccount ?? ''} ${place}`.trim() }
  }
  return { name: (item.name ?? '') + left, note: item.groupPathName ?? '' }
}

const accountOf = ({ person, userAccount }: PersonPickItem) => person?.userAccount ?? userAccount
function fullNote(item: PersonPickItem): string {
  const path = item.personGroupPathName ?? item.worker?.organizationPathName ?? item.groupPathName
  return [accountOf(item), path].filter(Boolean).join(' ')
}

/** Tells those of them apart who have the same name: by account and whole path, or where there is little room by the account. */
export function namesakesAmong(people: PersonPickItem[]) {
  const shared = new Set(groupBy(people, nameOf).flatMap(([first, second]) => (second ? nameOf(first!) : [])))
  const ifShared = (tell: typeof accountOf) => (item: PersonPickItem) =>
    shared.has(nameOf(item)) ? tell(item) : undefined
  return { noteOf: ifShared(fullNote), accountOf: ifShared(accountOf) }
}

/** Why a person may not work on a plan; nothing when they may. */
export function planStaffProblem(item: PersonPickItem): string | undefined {
  const main = item.discriminator === 'MAIN_PERSON'
  if (main && !item.productive) return '非生产性人员'
  if (main && !item.groupPathName) return '没有工作单位'
  if (item.pool !== 'WORKING') return '不在工作池'
  if (!main && !item.teamId && item.discriminator !== 'SERVICE_PERSON') return '没有队伍'
  return undefined
}

// These lists reach beyond the user's own unit.
const wideCodes = [
  'CODE_PLAN_LEADER_PERSON',
  'CODE_PLAN_PERSON',
  'CODE_PLAN_TICKET_PERSON',
  'CODE_VIOLATION_PERSON',
  'CODE_COMPANY_PERSON',
  'CODE_TEAM_DIVIDE_PERSON',
  'CODE_TEAM_PERSON',
  'CODE_INSPECTION_PERSON',
  'CODE_INSPECTION_ORG',
]

interface PersonSearch {
  /** Which list the server offers. */
  code?: string
  text: string
  ownTeam: boolean
  title?: string
  more?: Record<string, unknown>
}

/** People are sought by name or by account, and accounts have plain letters only. */
export const isName = (text: string): boolean => /[^\u0000-\u00FF]/.test(text)

export function personQuery({
  code = '',
  text,
  ownTeam,
  title,
  more,
}: PersonSearch): Record<string, unknown> {
  const person = personInfo()
  return {
    name: isName(text) ? text : '',
    userAccount: isName(text) ? '' : text,
    pools: 'WORKING',
    groupId: ownTeam ? person?.teamId : wideCodes.includes(code) ? '' : person?.unitId,
    tctpTitle: title,
    ...more,
  }
}

export async function loadPeople(search: PersonSearch, next: Next): Promise<Result<Rows<PersonPickItem>>> {
  const path = search.code
    ? withQuery('/quv-otp/extra_person_select/persons/code', { code: search.code })
    : '/quv-otp/extra/full_worker_persons/_query'
  return getRows(path, next, personQuery(search))
}

/** A whole company is no list to choose from without a network, and nothing to keep on one phone. */
const mostKept = 1000

/** Keeps the own team, or the department of whoever has none, to be picked from without a network. */
export async function storeTeamPeople(): Promise<void> {
  const isOwn = () => !!personInfo()?.teamId && !personInfo()?.changeOrg
  if (getNetStateIsOffline_sync() || !isOwn()) return
  const all = await getAllRows(
    async next => {
      const reply = await loadPeople({ text: '', ownTeam: true }, next)
      return reply.success && (reply.data.total ?? 0) > mostKept ? done({ rows: [], last: true }) : reply
    },
    { size: 200 },
  )
  if (all.success && isOwn()) await write('teamPeople', all.data)
}

/** Whether a scanned text can be a person's code. */
export const isPersonCode = (text: string): boolean =>
  text.length === 6 ||
  text.length === 11 ||
  text.startsWith('RY:') ||
  (text.length === 10 && text.indexOf('***') === 3)

/** Whose code it is. */
export const personByCode = (code: string) =>
  autoZQHttpRequest<{ personId?: string; name?: string; deptId?: string } | undefined>(
    true,
    withQuery('/quv-otp/extra/persons/qr_code/_scan', { code }),
    {},
    'GET',
  )

/** The person whose code the user scans; what stands in the way is told. */
export async function scanPerson(): Promise<PersonPickItem | undefined> {
  const code = await scanCode()
  if (code === undefined) return undefined
  if (!code) {
    toast('二维码数据为空')
    return undefined
  }
  const reply = isPersonCode(code) ? await personByCode(code) : undefined
  if (reply && gotNoAnswer(reply)) return undefined
  const found = reply?.success ? reply.data : undefined
  if (found?.personId) return { id: found.personId, name: found.name, worker: { groupId: found.deptId } }
  toast(`数据异常，查不到相关信息。二维码信息：${code}`, { duration: 5000 })
  return undefined
}
