/*
 * Runs whole openings through unLockByName against simulated padlocks, on fake time. The user
 * interface and the Bluetooth module are replaced: what the user would see or answer goes through
 * the shared phone object, and radio.current holds the Near that carries bytes to and from the
 * padlocks. The helper open sets that radio, lets the time pass and checks that no link or search
 * is left. The tests then compare the result, the toasts and the bytes written.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import type { Bluetooth, Characteristic } from '@/platform/bluetooth'
import { Padlock, type Mood } from '../../../sandbox/world/padlocks'

/**
 * Mock factories are moved above the imports, so the objects they use have to be hoisted with
 * them.
 */
const phone = vi.hoisted(() => ({
  toasts: [] as string[],
  questions: 0,
  agrees: true as boolean | 'never',
}))
vi.mock('@/platform/ui', () => ({
  toast: (text: string) => phone.toasts.push(text),
  busy: (_: string, work: () => unknown) => work(),
  ask: (_: unknown, outdated: Promise<unknown>) => {
    phone.questions++
    // With 'never' the question stands until the exchange itself ends, and then counts as
    // declined.
    return phone.agrees === 'never' ? outdated.then(() => false) : Promise.resolve(phone.agrees)
  },
}))
const radio = vi.hoisted(() => ({ current: undefined as Bluetooth | undefined }))
// The radio is looked up at each call, so a test can set another one before it opens.
vi.mock('@/platform/bluetooth', () => ({ bluetooth: async () => radio.current }))
const { unLockByName } = await import('./lockUtil')

/** A phone's Bluetooth with these padlocks near it. */
class Near implements Bluetooth {
  /**
   * Without this, category 04 would be turned away, since its protocol needs the advertised data.
   */
  tellsData = true
  linked = new Set<string>()
  written: string[] = []
  isSearching = false
  private tell = new Map<string, (value: Uint8Array) => void>()
  private lost = new Map<string, () => void>()
  constructor(private locks: Padlock[]) {}

  private at = (name: string) => this.locks.find(lock => lock.name === name)!
  start = async () => undefined
  /**
   * Each padlock is told of once, 300 ms after the start and well within the 5 seconds of the
   * search.
   */
  scan: Bluetooth['scan'] = async found => {
    this.isSearching = true
    for (const lock of this.locks)
      setTimeout(() => found({ deviceId: lock.name, name: lock.name, data: lock.advertise() }), 300)
  }
  stopScan = async () => void (this.isSearching = false)
  connect: Bluetooth['connect'] = async (id, lost) => {
    this.at(id).connect()
    this.linked.add(id)
    this.lost.set(id, lost)
  }
  characteristics = async (id: string, service: string) =>
    this.at(id).characteristics(service) as unknown as Characteristic[]
  listen: Bluetooth['listen'] = async (id, _, __, tell) => void this.tell.set(id, tell)
  read = async (id: string) => Uint8Array.from(this.at(id).read())
  /**
   * An entry without a value stands for the padlock breaking the link. Each entry comes after its
   * own delay, even when the phone has disconnected by then.
   */
  write: Bluetooth['write'] = async (id, _, __, bytes) => {
    if (!this.linked.has(id)) throw new Error('no link')
    this.written.push(Buffer.from(bytes).toString('hex'))
    for (const { after, value } of this.at(id).write(Buffer.from(bytes)))
      // Platforms have been seen to tell values of a padlock that was left.
      setTimeout(() => (value ? this.tell.get(id)?.(Uint8Array.from(value)) : this.leave(id)), after)
  }
  /**
   * Unlike leave, this does not call the lost callback: here the phone ends the link itself.
   */
  disconnect = async (id: string) => void this.linked.delete(id)
  leave(id: string) {
    this.linked.delete(id)
    this.lost.get(id)?.()
  }
}

const locks = { '01': '01A7C3E9', '02': '02B1D4F6', '03': '03C2E5A8', '04': '04D3F6B9' }
const batteries = { '01': 3900, '02': 85, '03': 100, '04': 90 }
/**
 * What the user is shown. For 01, 3900 mV lies between 3870 (60) and 3920 (70): 60 + floor(10 * 30
 * / 50) = 66. Protocol 02 gives its number as text.
 */
const powers = { '01': 66, '02': '85', '03': 100, '04': 90 }
type Category = keyof typeof locks
const categories = Object.keys(locks) as Category[]
const padlock = (category: Category, mood?: Mood) => new Padlock(locks[category], batteries[category], mood)

/** Opens it, and passes the time until all has come to an end. */
async function open(near: Near, category: Category, name = locks[category]) {
  radio.current = near
  const result = unLockByName(category, name)
  // The limits for search, link, settling, answer and battery add up to 29 seconds, so 40 outlast
  // them.
  await vi.advanceTimersByTimeAsync(40_000)
  expect([near.linked.size, near.isSearching]).toEqual([0, false])
  return result
}

beforeEach(() => {
  vi.useFakeTimers()
  // The mocks hold this same object, so it is reset in place and not replaced.
  Object.assign(phone, { toasts: [], questions: 0, agrees: true })
})
afterEach(() => void vi.useRealTimers())

it.each(
  categories.flatMap(category =>
    ([undefined, 'pieces', 'doubled', 'late'] as const).map(mood => [category, mood] as const),
  ),
)('a padlock %s opens and tells its battery, with answers that are %s', async (category, mood) => {
  const lock = padlock(category, mood)
  // The other padlock of category 01 is found first, so only the name can pick the right one.
  const result = await open(new Near([new Padlock('01FFFFFF', 4000), lock]), category)
  expect(result).toMatchObject({ success: true, data: { power: powers[category] } })
  expect(lock.isOpen).toBe(true)
  expect(phone.toasts).toEqual([`开锁成功,剩余电量为：${powers[category]}`])
  expect(phone.questions).toBe(1)
})

// Only protocols 01 and 04 can report a refusal; the readings of 02 and 03 are either open or
// nothing.
it.each([
  ['01', 'refuses'],
  ['04', 'refuses'],
  ...categories.flatMap(category => (['silent', 'damaged', 'leaves'] as const).map(mood => [category, mood])),
] as [Category, Mood][])('a padlock %s that %s does not count as open', async (category, mood) => {
  expect(await open(new Near([padlock(category, mood)]), category)).toMatchObject({ success: false })
  expect(phone.toasts).toEqual([])
})

it.each(categories)('a padlock %s does not count as open because of the one asked before', async category => {
  const next = new Padlock(`${category}FFFFFF`, 50, 'silent')
  radio.current = new Near([padlock(category, 'much too late'), next])
  // Both are asked for at once, but the second exchange begins only when the first has closed its
  // link. A value that the first padlock tells later goes to its own exchange, which ignores it
  // once it is over.
  const results = Promise.all([unLockByName(category, locks[category]), unLockByName(category, next.name)])
  await vi.advanceTimersByTimeAsync(60_000)
  expect(await results).toMatchObject([{ success: false }, { success: false }])
})

it('a padlock 02 that is open counts as such though its battery stays unknown', async () => {
  const lock = padlock('02')
  const near = new Near([lock])
  const write = lock.write.bind(lock)
  // Byte 2 is 0x24 in the battery question of protocol 02. With no answer to it, the exchange ends
  // 2 seconds after the padlock said it was open, and keeps that success.
  lock.write = command => (command[2] === 0x24 ? [] : write(command))
  expect(await open(near, '02')).toMatchObject({ success: true })
  expect(phone.toasts).toEqual(['开锁成功'])
})

it.each<[string, boolean | 'never', string[]]>([
  ['the user declines', false, []],
  ['the padlock leaves while the question stands', 'never', ['连接失败']],
])('asks a padlock for nothing when %s', async (_, agrees, toasts) => {
  phone.agrees = agrees
  const near = new Near([padlock('01')])
  // The question comes up after about 2.3 seconds: 300 ms to be found and twice a second of
  // settling. At 5 seconds it is still standing in the second case, while in the first the
  // exchange is already over.
  setTimeout(() => near.leave(locks['01']), 5000)
  expect(await open(near, '01')).toBeUndefined()
  expect([near.written, phone.toasts]).toEqual([[], toasts])
})

// The first name belongs to no padlock nearby, so the search runs out. Category 05 has no protocol
// and is turned away before any search.
it.each([
  ['01', '01000000', '连接失败'],
  ['05', '05000000', '暂不支持该类型的锁具'],
])('says why a padlock %s is not reached', async (category, name, text) => {
  await open(new Near([padlock('01')]), category as Category, name)
  expect(phone.toasts).toEqual([text])
})
