import { PKCS1_KEM } from 'micro-rsa-dsa-dh/rsa.js'
import { I2OSP, mod, OS2IP, pow } from 'micro-rsa-dsa-dh/utils.js'
import { fromBase64, toBase64 } from '@/platform/encoding'
import { settings } from '@/settings'

// PKCS#1 v1.5 padding throughout, as the servers expect it.

interface Key {
  n: bigint
  e: bigint
  /** Of a private key: its primes, a power for each, and the inverse of the second prime. */
  parts: bigint[]
}

/** All numbers of a key's file, however deep they lie. */
function* numbersIn(file: Uint8Array): Generator<bigint> {
  for (let at = 0; at < file.length;) {
    const kind = file[at]!
    let length = file[at + 1]!
    at += 2
    if (length > 0x80) {
      const digits = length - 0x80
      length = file.subarray(at, at + digits).reduce((sum, byte) => sum * 256 + byte, 0)
      at += digits
    }
    const content = file.subarray(at, at + length)
    if (kind === 0x02)
      yield BigInt(`0x0${Array.from(content, byte => byte.toString(16).padStart(2, '0')).join('')}`)
    // Lists and wrapped files. The first byte of a string of bits tells how many are unused.
    else if (kind === 0x30 || kind === 0x04) yield* numbersIn(content)
    else if (kind === 0x03) yield* numbersIn(content.subarray(1))
    at += length
  }
}

const known = new Map<string, Key>()
function keyOf(text: string): Key {
  const found = known.get(text)
  if (found) return found
  const file = fromBase64(text.replace(/-----[^-]+-----|\s/g, ''))
  // Versions stand before the modulus.
  const [n = 0n, e = 0n, , ...parts] = [...numbersIn(file)].filter(number => number > 1n)
  const key = { n, e, parts }
  known.set(text, key)
  return key
}

/** False when the text is too long for the key, or the key is none. */
export function rsaEncryptWithKey(text: string, publicKey: string): string | false {
  try {
    return toBase64(PKCS1_KEM.encrypt(keyOf(publicKey), new TextEncoder().encode(text)))
  } catch {
    return false
  }
}

/** Reckons with each prime alone, which takes a third of the time: every reply of the servers needs it. */
function decrypt(cipher: Uint8Array, { n, parts }: Key): Uint8Array {
  const [p, q, first, second, inverse] = parts as [bigint, bigint, bigint, bigint, bigint]
  const given = OS2IP(cipher)
  if (given >= n) throw new Error('not of this key')
  const rest = pow(given % q, second, q)
  const whole = rest + q * mod((pow(given % p, first, p) - rest) * inverse, p)
  const padded = I2OSP(whole, cipher.length)
  const end = padded.indexOf(0, 2)
  if (padded[0] !== 0 || padded[1] !== 2 || end < 10) throw new Error('not of this key')
  return padded.subarray(end + 1)
}

/** False when the text was not made for this key. */
export function rsaDecryptWithKey(cipher: string, privateKey: string): string | false {
  try {
    const content = decrypt(fromBase64(cipher), keyOf(privateKey))
    return new TextDecoder('utf-8', { fatal: true }).decode(content)
  } catch {
    return false
  }
}

type KeyKind = 'public' | 'private'
const getRsaKey = (kind: KeyKind): string =>
  atob(kind === 'private' ? settings.keys.utilPrivate : settings.keys.utilPublic)

export const rsaEncrypt = (text: string): string | false => rsaEncryptWithKey(text, getRsaKey('public'))
export const rsaDecrypt = (cipher: string): string | false => rsaDecryptWithKey(cipher, getRsaKey('private'))
