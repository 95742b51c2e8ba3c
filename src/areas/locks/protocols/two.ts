/*
 * Opens padlocks of category 02 in two steps: the first answer marks the padlock as open and
 * brings the battery question along, the second gives the charge.
 */
import { createView, hexToBytes } from '@noble/ciphers/utils.js'
import { gatherer, type LockProtocol } from './protocol'

const code = { opened: 0x32, battery: 0x40 }
const getCmdUnLock = hexToBytes('ef0132000a000000003c')
const getCmdLockInfo = hexToBytes('ef0124000400010029')

/** Plain frames. The battery is asked for once the padlock is open. */
export function Two(): LockProtocol {
  const gather = gatherer([0xef, 0x01])
  let isOpen = false
  return {
    serviceId: '6e400001-b5a3-f393-e0a9-e50e24dcca9e',
    getUnlockCommand: () => [{ after: 0, bytes: getCmdUnLock }],
    analysisRception: value => {
      const answer = gather(value)
      if (!answer || answer.length < 5) return undefined
      // The length counts what follows the first five bytes, as in getCmdLockInfo: 4 + 5 = 9
      // bytes.
      const size = createView(answer).getUint16(3) + 5
      if (size > 20) return undefined
      // A repeated answer must not ask for the battery again.
      if (answer[2] === code.opened && !isOpen) {
        isOpen = true
        return { opened: true, next: getCmdLockInfo }
      }
      if (answer[2] !== code.battery || !isOpen || size < 8 || answer.length < size) return undefined
      // The sum runs from byte 2 up to its own two bytes: 24 + 00 + 04 + 00 + 01 = 29 in hex for
      // getCmdLockInfo.
      const sum = answer.subarray(2, size - 2).reduce((all, byte) => all + byte, 0)
      return sum === createView(answer).getUint16(size - 2)
        ? { opened: true, data: { power: String(answer[5]) } }
        : undefined
    },
  }
}
