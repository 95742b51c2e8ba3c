import { bluetooth, type Advertisement } from '@/platform/bluetooth'
import { toast } from '@/platform/ui'
import { LockExchange, type LockResult } from './exchange'
import { protocols } from './protocols'

/** What a padlock's code says of the way to speak to it: "01" to "04". */
type LockCategory = string

async function unlock(
  category: LockCategory,
  isWanted: (found: Advertisement) => boolean,
): Promise<LockResult | undefined> {
  const protocol = protocols[category]?.()
  const radio = await bluetooth()
  if (!radio) return void toast('当前手机暂不支持蓝牙开锁', { duration: 3000 })
  if (!protocol || (protocol.parseAdvertisData && !radio.tellsData))
    return void toast('暂不支持该类型的锁具', { duration: 3000 })
  const result = await new LockExchange(radio, protocol, isWanted).run()
  const power = result?.data?.power
  if (result?.success)
    toast(power === undefined ? '开锁成功' : `开锁成功,剩余电量为：${power}`, {
      icon: 'success',
      stays: true,
    })
  return result
}

// One after the other: the next begins when the one before has closed its link.
let last: Promise<unknown> = Promise.resolve()
function inTurn<T>(work: () => Promise<T>): Promise<T> {
  const done = last.then(work)
  last = done.catch(() => undefined)
  return done
}

/** Opens the padlock that advertises this name, once the user agrees. Nothing when it did not come to that. */
export const unLockByName = (category: LockCategory, bleName: string): Promise<LockResult | undefined> =>
  inTurn(() => unlock(category, ({ name }) => name === bleName))

/** @public */
export const unLockByAddress = (category: LockCategory, address: string): Promise<LockResult | undefined> =>
  inTurn(() => unlock(category, ({ deviceId }) => deviceId === address))
