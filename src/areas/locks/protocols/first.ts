import { ecb } from '@noble/ciphers/aes.js'
import { concatBytes, createView, equalBytes, hexToBytes } from '@noble/ciphers/utils.js'
import { getFormatTimeWithDate } from '@/common/public/dates'
import { today } from '@/platform/clock'
import { settings } from '@/settings'
import { textBytes, type LockProtocol, type Packet } from './protocol'

const { key, password, fixed } = settings.locks.first
const cipher = () => ecb(textBytes(key), { disablePadding: true })
const twoBytes = (value: number) => Uint8Array.of(value >> 8, value)
const padded = (bytes: Uint8Array, size: number) => {
  const all = new Uint8Array(size)
  all.set(bytes.subarray(0, size))
  return all
}

/** CRC-16/CCITT-FALSE */
export function Crc16_Ccitt(bytes: Uint8Array): number {
  let sum = 0xffff
  for (const byte of bytes) {
    sum ^= byte << 8
    for (let bit = 0; bit < 8; bit++) sum = ((sum << 1) ^ (sum & 0x8000 ? 0x1021 : 0)) & 0xffff
  }
  return sum
}

/** Never F1 to FF, with which markers begin. */
export function SunCheck(bytes: Uint8Array): number {
  const check = -bytes.reduce((sum, byte) => sum + byte, 0) & 0xff
  return check > 0xf0 ? check - 16 : check
}

/** Now, two digits to a byte: century, year, month, day, hour, minute, second. */
const getTimeArr = () => hexToBytes(getFormatTimeWithDate(today()).replace(/\D/g, ''))

// From these millivolts on, a battery has so many percent.
const charge = [
  [4200, 100],
  [4060, 90],
  [3980, 80],
  [3920, 70],
  [3870, 60],
  [3820, 50],
  [3790, 40],
  [3770, 30],
  [3740, 20],
  [3680, 10],
  [3450, 5],
  [3000, 0],
] as const

export function GetPowerPercent(millivolts: number): number {
  const at = charge.findIndex(([from]) => millivolts >= from)
  if (at <= 0) return at ? 0 : 100
  const [[above, more], [low, base]] = [charge[at - 1]!, charge[at]!]
  return base + Math.floor(((more - base) * (millivolts - low)) / (above - low))
}

const markers = { begin: hexToBytes('f11fffee'), end: hexToBytes('f22f'), answer: hexToBytes('f33f') }
const unlockWord = hexToBytes('2401')

/** A command in packets of 20 bytes, which the padlock takes no faster than this. */
function command(word: Uint8Array, time: Uint8Array, ...parts: Uint8Array[]): Packet[] {
  const payload = padded(concatBytes(textBytes(password), ...parts), 20)
  const body = concatBytes(twoBytes(Crc16_Ccitt(payload)), time.subarray(1), hexToBytes(fixed), payload)
  const sealed = cipher().encrypt(padded(body, Math.ceil(body.length / 16) * 16))
  const frame = concatBytes(markers.begin, word, twoBytes(body.length), sealed)
  const whole = concatBytes(frame, Uint8Array.of(SunCheck(frame.subarray(2))), markers.end)
  return Array.from({ length: Math.ceil(whole.length / 20) }, (_, at) => ({
    after: at ? 50 : 500,
    bytes: whole.subarray(at * 20, at * 20 + 20),
  }))
}

/**
 * What the first whole answer to an unlock command says, among all that has come. Its length tells where it ends:
 * enciphered bytes can look like any marker.
 */
function answerIn(bytes: Uint8Array): Uint8Array | undefined {
  for (let at = 0; at + 8 < bytes.length; at++) {
    const isAnswer = equalBytes(bytes.subarray(at, at + 2), markers.answer)
    if (!isAnswer || !equalBytes(bytes.subarray(at + 4, at + 6), unlockWord)) continue
    const length = createView(bytes).getUint16(at + 6)
    const end = at + 8 + Math.ceil(length / 16) * 16
    if (length < 32 || end >= bytes.length || SunCheck(bytes.subarray(at + 2, end)) !== bytes[end]) continue
    const body = cipher().decrypt(bytes.slice(at + 8, end))
    const payload = body.subarray(12, length)
    if (createView(body).getUint16(0) === Crc16_Ccitt(payload)) return payload
  }
  return undefined
}

/** Enciphered frames, longer than a packet. */
export function First(): LockProtocol {
  let come: Uint8Array = new Uint8Array()
  let last = come
  return {
    serviceId: '6e400001-b5a3-f393-e0a9-e50e24dcca9e',
    getUnlockCommand: () => {
      const time = getTimeArr()
      return command(unlockWord, time, Uint8Array.of(0x30), time)
    },
    analysisRception: value => {
      // Some phones tell a value twice.
      if (equalBytes(value, last)) return undefined
      last = value
      come = concatBytes(come, value)
      const answer = answerIn(come)
      if (!answer) return undefined
      const battery = createView(answer).getUint16(3)
      const power = battery & 0x8000 ? ((battery & 0x7fff) / 100).toFixed(2) : GetPowerPercent(battery)
      return { opened: answer[0] === 1, data: { power } }
    },
  }
}

const configWord = hexToBytes('240c')

/** @public */
export const autoLockConfigCommand = (value: number): Packet[] =>
  command(configWord, getTimeArr(), Uint8Array.of(1, 1, 1, value))

/** Nine signs find room. @public */
export const deviceNameConfigCommand = (name: string): Packet[] =>
  command(configWord, getTimeArr(), Uint8Array.of(1, 5, Math.min(9, name.length)), textBytes(name))
