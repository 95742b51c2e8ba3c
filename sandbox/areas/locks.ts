/*
 * Manages cabinet doors and the padlocks bound to them, and plays the padlocks that a browser
 * reaches over Bluetooth. Doors and locks are tied only by the doorId on the lock, so binding and
 * unbinding never touch the door. Most failures come back as an ordinary answer with success
 * false; refuse is kept for an unknown dictionary, device or action. The Bluetooth route works on
 * a list of its own from padlocksOf and takes its actions from the end of the path.
 */
import { openRoute, refuse, route, type Call, type Json } from '../server/routes'
import { switches } from '../server/switches'
import { lockDictionaries, locksOf, padlocksOf, type Door } from '../world/locks'
import type { Mood } from '../world/padlocks'
import { pageOf } from './people'

const done = (message: string) => ({ success: true, message })
const refused = (message: string) => ({ success: false, message })
/**
 * Gives what follows the last slash, which is how the wildcard routes get their argument.
 */
const last = (path: string) => path.slice(path.lastIndexOf('/') + 1)

route('GET', '/smartDevice/sys/dict/getDictItems/*', ({ path }) => ({
  success: true,
  result: lockDictionaries[last(path)] ?? refuse(404, '没有此字典'),
}))

// --- doors -----------------------------------------------------------------------------------------------------------

const doors = '/smartDevice/zhihui/zhFixedAssets'
route('POST', `${doors}/add`, ({ world, body }) => {
  const { doors } = locksOf(world)
  // Only a code that was sent has to be unique, so many doors may have none.
  if (body.qrCode && doors.some(({ qrCode }) => qrCode === body.qrCode))
    return refused('该二维码已绑定其他柜门')
  // The id comes after the body and overrides one sent with it. With four doors the next is D5;
  // this holds only as long as doors are never removed.
  doors.unshift({ ...(body as unknown as Door), id: `D${doors.length + 1}` })
  return done('添加成功！')
})
route('GET', `${doors}/list`, ({ world, query }) => {
  const { pageNo = '1', pageSize = '10', type, name = '', qrCode } = query
  const found = locksOf(world).doors.filter(
    door => door.name.includes(name) && (!type || door.type === type) && (!qrCode || door.qrCode === qrCode),
  )
  // pageOf expects the names page and size, which this API calls pageNo and pageSize.
  const { items, total } = pageOf(found, { page: pageNo, size: pageSize })
  return {
    success: true,
    result: { records: items.map(door => ({ ...door, enabled_dictText: '启用' })), total },
  }
})
route('GET', `${doors}/queryById`, ({ world, query }) => {
  const door = locksOf(world).doors.find(({ id }) => id === query.id)
  if (!door) return refused('未找到对应柜门')
  // An unknown keeper leaves the name undefined and the door is still returned.
  const keeperName = world.people.find(({ id }) => id === door.keeper)?.name
  return { success: true, result: { ...door, keeperName } }
})
route('GET', `${doors}/selectLocksByDoor`, ({ world, query }) => ({
  success: true,
  result: locksOf(world).locks.filter(({ doorId }) => doorId === query.doorId),
}))

/**
 * The last part of the path is the lock's QR code, not its id.
 */
const lockOf = ({ world, path }: Call) => locksOf(world).locks.find(({ qrCode }) => qrCode === last(path))
route('POST', `${doors}/bindLock/*`, call => {
  const lock = lockOf(call)
  if (!lock) return refused('未找到该锁具')
  // A bound lock has to be unbound first, even to bind it to the same door again.
  if (lock.doorId) return refused('该锁具已绑定其他柜门')
  lock.doorId = call.query.doorId
  return done('绑定成功')
})
route('POST', `${doors}/unbindLock/*`, call => {
  const lock = lockOf(call)
  // The lock is released only if the door named is the one it hangs on.
  if (lock?.doorId !== call.query.doorId) return refused('该锁具未绑定此柜门')
  lock!.doorId = undefined
  return done('解绑成功')
})

// --- padlocks --------------------------------------------------------------------------------------------------------

route('GET', '/smartDevice/zhihui/zhLock/queryById', ({ world, query }) => {
  const { doors, locks } = locksOf(world)
  const lock = locks.find(({ id }) => id === query.id)
  if (!lock) return refused('未找到对应锁具')
  return { success: true, result: { ...lock, doorName: doors.find(({ id }) => id === lock.doorId)?.name } }
})
route('GET', '/smartDevice/zhihui/zhLock/openLock/*', call => {
  const lock = lockOf(call)
  const person = call.world.people.find(({ id }) => id === call.query.userId)
  if (!lock) return refused('未找到该锁具')
  // An unknown user has no discriminator and is refused as well. Opening is not logged here; that
  // takes a separate call to recordOpenLockLog.
  if (person?.discriminator !== 'MAIN_PERSON') return refused('您没有开锁权限')
  // Nobody knows yet what it locks.
  return { success: true, result: lock.doorId ? lock : undefined }
})
route('POST', '/smartDevice/zhihui/zhOpenLockLog/recordOpenLockLog', ({ world, body }) => {
  locksOf(world).openings.push(body)
  return done('添加成功！')
})

// --- what a browser's Bluetooth finds --------------------------------------------------------------------------------

openRoute('POST', '/sandbox/bluetooth/*', ({ world, path, body }) => {
  const locks = padlocksOf(world)
  const what = last(path)
  // A scan names no device, so it has to return before one is looked up. The deviceId it gives out
  // is the lock's name, by which the other actions find it.
  if (what === 'scan')
    return locks.map(lock => ({
      deviceId: lock.name,
      name: lock.name,
      data: lock.advertise().toString('hex'),
    }))
  const { deviceId, service, value } = body as Record<string, string>
  const lock = locks.find(({ name }) => name === deviceId) ?? refuse(404, '附近没有此设备')
  // Set on each call, so a changed switch takes effect with the next action on the lock.
  lock.mood = switches.padlocks as Mood | undefined
  // Functions, not results, so that only the action asked for runs on the lock.
  const answers: Record<string, () => unknown> = {
    connect: () => void lock.connect(),
    disconnect: () => undefined,
    characteristics: () => lock.characteristics(service!),
    services: () => lock.services(),
    read: () => lock.read().toString('hex'),
    // Bytes travel as hex both ways. One write may bring several answers, each with its own after,
    // and an answer may have no value.
    write: () =>
      lock
        .write(Buffer.from(value!, 'hex'))
        .map(({ after, value: sent }): Json => ({ after, value: sent?.toString('hex') })),
  }
  // The first ?? catches an unknown action; the second turns the undefined of connect and
  // disconnect into an empty object.
  return (answers[what] ?? refuse(404, '没有此功能'))() ?? {}
})
