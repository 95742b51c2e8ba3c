import { same, type Code, type CodeLike } from '@/common/code'
import { autoBaseHttpRequest } from '@/common/deviceHttpService'
import { withQuery } from '@/common/httpServiceZQ'
import { done, foundOf, listOf, says, type Result } from '@/common/result'
import type { CardHead, Field } from '@/components/card/fields'
import type { Option } from '@/components/pickers/ListPicker.vue'
import type { Next, Rows } from '@/composables/usePagedList'
import { toast } from '@/platform/ui'

/** A cabinet door on site. Padlocks are bound to it. */
export interface Door {
  id: string
  name?: string
  keeperName?: string
  scene?: string
  location?: string
  enabled_dictText?: string
}

/** A padlock. */
export interface Lock {
  id: string
  name?: string
  qrCode?: string
  /** A code of the dictionary "LOCK_SPECIFICATION". */
  specification?: Code
  supplier?: string
  stockDate?: string
  manufactureDate?: string
  scrapDate?: string
  doorId?: string
  doorName?: string
}

async function find<T>(path: string, query: object = {}): Promise<Result<T | undefined>> {
  const reply = await autoBaseHttpRequest<T>(false, path, { ...query }, 'GET')
  return reply.success ? done(reply.data.result) : reply
}

const doors = '/zhihui/zhFixedAssets'
export const getDoor = (id: string) => find<Door>(`${doors}/queryById`, { id }).then(foundOf)
export const getLocks = (doorId: string) =>
  find<Lock[]>(`${doors}/selectLocksByDoor`, { doorId }).then(listOf<Lock>)
export const getLock = (id: string) => find<Lock>('/zhihui/zhLock/queryById', { id }).then(foundOf)

export async function getDoors({ page, size }: Next, conditions: object): Promise<Result<Rows<Door>>> {
  const query = { pageNo: page, pageSize: size, type: '', name: '', qrCode: '', ...conditions }
  const reply = await find<{ records?: Door[] }>(`${doors}/list`, query)
  return reply.success ? done({ rows: reply.data?.records ?? [] }) : reply
}

/** Whether this door is registered, with its code where it has one. Other towns have doors of the same name. */
export const isDoorThere = async (
  qrCode: string,
  name: string,
  location: string,
): Promise<boolean | undefined> =>
  says(await getDoors({ page: 1, size: 50, offset: 0 }, { name, qrCode }), ({ rows }) =>
    rows.some(door => door.name === name && door.location === location),
  )

/** What the server offers to choose from. */
export async function getDictItems(code: string): Promise<Result<Option[]>> {
  const reply = await find<{ value: CodeLike; text: string }[]>(`/sys/dict/getDictItems/${code}`)
  return reply.success
    ? done((reply.data ?? []).map(({ value, text }) => ({ value: String(value), name: text })))
    : reply
}
export const doorTypes = () => getDictItems('ASSETS_TYPE')

/** Tells why the server refused, where the client has not. The message of a success is handed on. */
async function change(path: string, data: object): Promise<Result<string>> {
  const reply = await autoBaseHttpRequest(false, path, { ...data }, 'POST')
  if (reply.success) return done(reply.data.message ?? '')
  if (reply.status === 200 && reply.message) toast(reply.message, { icon: 'fail' })
  return reply
}
export const addDoor = (door: object) => change(`${doors}/add`, door)
export const bindLock = (doorId: string, code: string, binds: boolean) =>
  change(
    withQuery(`${doors}/${binds ? 'bindLock' : 'unbindLock'}/${encodeURIComponent(code)}`, { doorId }),
    {},
  )

export const doorHead: CardHead<Door> = {
  title: ({ name }) => name,
  state: ({ enabled_dictText }) => (enabled_dictText ? { text: enabled_dictText } : undefined),
}
export const doorFields: Field<Door>[] = [
  { label: '位置', key: 'location' },
  { label: '场景', key: 'scene' },
]

export const specificationOf = ({ specification }: Lock, known: readonly Option[] = []): CodeLike =>
  known.find(({ value }) => same(value, specification))?.name ?? specification
