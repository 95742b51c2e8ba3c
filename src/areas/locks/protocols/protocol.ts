import { concatBytes } from '@noble/ciphers/utils.js'

/** What a padlock says to an unlock command. */
export interface Reading {
  opened: boolean
  /** An open padlock may tell it with a later answer. */
  data?: { power: string | number }
  /** What it has to be asked for that. */
  next?: Uint8Array
}

export interface Packet {
  /** So many milliseconds after the one before. */
  after: number
  bytes: Uint8Array
}

/** How one kind of padlock is spoken to. It only knows bytes, and is made anew for each opening. */
export interface LockProtocol {
  readonly serviceId: string
  /** Takes the commands, where not every characteristic that can be written does. */
  readonly writeCharacteristicsId?: string
  /** Where answers have to be fetched from. Without one they come by themselves. */
  readonly readCharacteristicsId?: string
  /** Takes what the padlock advertises; false while that is not enough to speak to it. */
  parseAdvertisData?: (data: Uint8Array) => boolean
  getUnlockCommand: () => Packet[]
  /** What a value from the padlock means, once the whole command is out. What is no answer to it means nothing. */
  analysisRception: (value: Uint8Array) => Reading | undefined
}

export const textBytes = (text: string): Uint8Array => Uint8Array.from(text, sign => sign.charCodeAt(0))

/** Puts an answer together that comes in pieces: one that begins like an answer starts anew. */
export function gatherer(beginning: readonly number[]) {
  const begins = (bytes: Uint8Array) => beginning.every((byte, at) => bytes[at] === byte)
  let answer: Uint8Array = new Uint8Array()
  return (value: Uint8Array): Uint8Array | undefined => {
    answer = begins(value) ? value : concatBytes(answer, value)
    return begins(answer) ? answer : undefined
  }
}
