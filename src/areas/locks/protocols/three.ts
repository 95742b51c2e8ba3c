/*
 * Builds the two plain frames for category 03 from the settings, and takes a gathered value that
 * begins with 00 02 as word that the padlock is open.
 */
import { concatBytes, hexToBytes } from '@noble/ciphers/utils.js'
import { settings } from '@/settings'
import { gatherer, textBytes, type LockProtocol } from './protocol'

const { password, checkEnd, unlockEnd } = settings.locks.third
const getCheckCommand = () =>
  concatBytes(hexToBytes('800172724c905f85'), textBytes(password), hexToBytes(checkEnd))
const getUnlockCommand = () =>
  concatBytes(hexToBytes('800201'), textBytes(`${password}000000`), hexToBytes(unlockEnd))

/** Plain frames: the padlock is checked first, and opened a second later. */
export function Three(): LockProtocol {
  const gather = gatherer([0x00, 0x02])
  return {
    serviceId: '0000fff0-0000-1000-8000-00805f9b34fb',
    // The exchange passes values on only from the last packet, so earlier replies to the check are
    // dropped.
    getUnlockCommand: () => [
      { after: 0, bytes: getCheckCommand() },
      { after: 1000, bytes: getUnlockCommand() },
    ],
    analysisRception: value => {
      const answer = gather(value)
      if (!answer) return undefined
      // While the fifth byte is missing, data stays undefined and the exchange waits a little for
      // a further piece.
      const power = answer[4]
      return { opened: true, data: power === undefined ? undefined : { power } }
    },
  }
}
