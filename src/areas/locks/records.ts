/*
 * Reads doors and padlocks from the device server and changes them there. Reads go through find,
 * which takes the result out of the reply, and writes through change, which keeps the server's
 * message; both hand a failed reply on as it is. Registering a door and binding a padlock each
 * pair a send with a way to look up whether the server now has what was sent. The rest says how a
 * door and a padlock's specification are shown.
 */
import { same, type Code, type CodeLike } from '@/common/code'
import { askDeviceServer } from '@/common/deviceHttpService'
import { withQuery } from '@/common/httpServiceZQ'
import { listed, reached, type Operation } from '@/common/operation'
import { done, foundOf, listOf, together, type Result } from '@/common/result'
import { getLocationStorageInfo } from '@/common/util/positions'
import type { CardHead, Field } from '@/components/card/fields'
import type { Option } from '@/components/pickers/ListPicker.vue'
import { holds } from '@/composables/changes'
import type { Next, Rows } from '@/composables/usePagedList'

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

/**
 * A successful reply may still carry no result, so callers pass it through foundOf or listOf or
 * fall back to an empty list themselves.
 */
async function find<T>(path: string, query: object = {}): Promise<Result<T | undefined>> {
  const reply = await askDeviceServer<T>(false, path, { ...query }, 'GET')
  return reply.success ? done(reply.data.result) : reply
}

const doors = '/zhihui/zhFixedAssets'
export const getDoor = (id: string) => find<Door>(`${doors}/queryById`, { id }).then(foundOf)
export const getLocks = (doorId: string) =>
  find<Lock[]>(`${doors}/selectLocksByDoor`, { doorId }).then(listOf<Lock>)
export const getLock = (id: string) => find<Lock>('/zhihui/zhLock/queryById', { id }).then(foundOf)

export async function getDoors({ page, size }: Next, conditions: object): Promise<Result<Rows<Door>>> {
  // The conditions are spread last, so a name or qrCode among them replaces the empty default; one
  // called pageNo or pageSize would replace the paging as well.
  const query = { pageNo: page, pageSize: size, type: '', name: '', qrCode: '', ...conditions }
  const reply = await find<{ records?: Door[] }>(`${doors}/list`, query)
  return reply.success ? done({ rows: reply.data?.records ?? [] }) : reply
}

/** What the server offers to choose from. */
export async function getDictItems(code: string): Promise<Result<Option[]>> {
  const reply = await find<{ value: CodeLike; text: string }[]>(`/sys/dict/getDictItems/${code}`)
  // Values become text whatever the server sends, so a code 1 and a code "1" are offered alike.
  return reply.success
    ? done((reply.data ?? []).map(({ value, text }) => ({ value: String(value), name: text })))
    : reply
}
export const doorTypes = () => getDictItems('ASSETS_TYPE')

/** The message of a success is handed on. */
async function change(path: string, data: object): Promise<Result<string>> {
  const reply = await askDeviceServer(false, path, { ...data }, 'POST')
  return reply.success ? done(reply.data.message ?? '') : reply
}

/** What a door is registered with. */
interface NewDoor {
  name: string
  location: string
  qrCode: string
  /**
   * Whatever is given beyond the three named members ends up in "rights" in traces and is compared
   * there.
   */
  [member: string]: unknown
}
/** Other towns have doors of the same name, and nothing tells who has registered one. */
export const registering: Operation<NewDoor, string> = {
  send(door) {
    // Without a stored position both coordinates are undefined, and the door is sent all the same.
    const place = getLocationStorageInfo()
    return change(`${doors}/add`, { ...door, longitude: place?.longitude, latitude: place?.latitude })
  },
  // Searches by name and qrCode, keeps the rows whose name and location agree, and then loads each
  // of these doors singly to compare the remaining members with its full record.
  async traces({ name, location, qrCode, ...rights }) {
    const found = await getDoors({ page: 1, size: 50, offset: 0 }, { name, qrCode })
    if (!found.success) return found
    const alike = found.data.rows.filter(door => holds(door, { name, location }))
    const whole = await together(...alike.map(({ id }) => getDoor(id)))
    // The record may leave out what it was registered with.
    const isOther = (door: Door) =>
      Object.entries(rights).some(([member, value]) => member in door && !holds(door, { [member]: value }))
    // A member missing from the record does not count against a door; one that is there with
    // another value does. Registered with a member of value 2, a record without it still matches,
    // a record that has 3 does not.
    return listed(
      whole,
      ({ id }) => id,
      door => !isOther(door),
    )
  },
  makes: true,
  about: ({ name }) => name,
  doubles: {},
}

/** Puts a padlock on a door, or takes it off. */
export const bindingLock = (doorId: string, code: string, binds: boolean) => ({
  send() {
    // The code is a segment of the path, so a slash or question mark in it has to be encoded or it
    // would change the address.
    const path = `${doors}/${binds ? 'bindLock' : 'unbindLock'}/${encodeURIComponent(code)}`
    return change(withQuery(path, { doorId }), {})
  },
  ...reached(
    () => getLocks(doorId),
    all => all.some(({ qrCode }) => qrCode === code) === binds,
  ),
})

export const doorHead: CardHead<Door> = {
  title: ({ name }) => name,
  state: ({ enabled_dictText }) => (enabled_dictText ? { text: enabled_dictText } : undefined),
}
export const doorFields: Field<Door>[] = [
  { label: '位置', key: 'location' },
  { label: '场景', key: 'scene' },
]

/**
 * Falls back to the bare code when no known option matches, as with the empty default list.
 */
export const specificationOf = ({ specification }: Lock, known: readonly Option[] = []): CodeLike =>
  known.find(({ value }) => same(value, specification))?.name ?? specification
