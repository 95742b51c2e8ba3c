/*
 * Speaks to padlocks of category 04 in short messages sealed with AES-CCM. What the padlock
 * advertises has to be parsed first, because it yields the nonce with which the command is sealed
 * and the answers are opened. Answers are fetched from the read characteristic, and one that
 * reports an open padlock also carries the battery and the advertised details.
 */
import { ecb } from '@noble/ciphers/aes.js'
import { bytesToHex, concatBytes, hexToBytes } from '@noble/ciphers/utils.js'
import { settings } from '@/settings'
import { open, seal } from '../ccm'
import type { LockProtocol } from './protocol'

const { key, password, associated, filler, nonceOrder } = settings.locks.fourth
const opcodes = { unlock: 0x6e, close: 0x63 }
const states = { opened: 0x6f, refused: 0x64 }

const sealing = (nonce: Uint8Array) => ({
  key: hexToBytes(key),
  nonce,
  associated: hexToBytes(associated),
  tagLength: 4,
})

/** The random value that a padlock advertises makes the nonce of the exchange. */
function nonceOf(random: Uint8Array): Uint8Array {
  // Padding is off, so the four random bytes and the filler together must fill whole blocks of 16
  // bytes.
  const block = ecb(hexToBytes(key), { disablePadding: true }).encrypt(
    concatBytes(random, hexToBytes(filler)),
  )
  // Each entry of nonceOrder is a position in the block, so its length is also that of the nonce.
  return Uint8Array.from(nonceOrder, at => block[at]!)
}

function command(nonce: Uint8Array, opcode: number, secret = password): Uint8Array {
  const plain = new Uint8Array(16)
  // The rest stays zero. A secret of more than 13 bytes would not fit and makes set throw.
  plain.set([1, opcode, 4, ...hexToBytes(secret)])
  return seal(sealing(nonce), plain)
}

/** What a padlock tells of itself, behind its random value. */
function aboutLock(data: Uint8Array) {
  const [lockSn, hwVersion, fwVersion, mac] = [
    [4, 6],
    [6, 7],
    [7, 9],
    [9, 15],
  ].map(([from, to]) => bytesToHex(data.subarray(from, to)))
  return { lockSn, hwVersion, fwVersion, lockVerion: `Hw：${hwVersion} Fw:${fwVersion}`, mac }
}

/** Sealed commands and answers. */
export function Four(): LockProtocol {
  let nonce: Uint8Array = new Uint8Array()
  let about = {}
  return {
    serviceId: '0000ccd0-0000-1000-8000-00805f9b34fb',
    readCharacteristicsId: '0000ccd1-0000-1000-8000-00805f9b34fb',
    writeCharacteristicsId: '0000ccd2-0000-1000-8000-00805f9b34fb',
    parseAdvertisData: advertised => {
      // The maker's number stands before these 15 bytes, or is the first of them.
      const data = advertised.slice(-15)
      // The nonce needs four random bytes. On false the search goes on and waits for another
      // advertisement.
      if (data.length < 4) return false
      nonce = nonceOf(data.subarray(0, 4))
      about = aboutLock(data)
      return true
    },
    getUnlockCommand: () => [{ after: 0, bytes: command(nonce, opcodes.unlock) }],
    analysisRception: value => {
      // A value whose tag does not fit opens to undefined and counts as no answer, so the exchange
      // keeps reading.
      const answer = open(sealing(nonce), value)
      if (answer?.[3] === states.refused) return { opened: false }
      if (answer?.[3] !== states.opened) return undefined
      return { opened: true, data: { power: answer[4] ?? 0, ...about } }
    },
  }
}

/** @public */
export const getLockCommand = (nonce: Uint8Array, secret?: string): Uint8Array =>
  command(nonce, opcodes.close, secret)
