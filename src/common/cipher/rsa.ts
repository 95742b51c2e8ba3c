import { fromBase64, toBase64 } from '@/platform/encoding'
import { settings } from '@/settings'

// PKCS#1 v1.5 padding throughout, as the servers expect it. The engine's own big numbers take a tenth of the time that
// a library's do, and every sealed reply needs them.

interface Key {
  bytes: number
  modulus: bigint
  open: bigint
  /** Of a private key: exponent, primes, their exponents, and the second prime's inverse. */
  parts: bigint[]
}

const numberOf = (bytes: Uint8Array): bigint =>
  bytes.length ? BigInt(`0x${Array.from(bytes, byte => byte.toString(16).padStart(2, '0')).join('')}`) : 0n
const bytesOf = (value: bigint, length: number): Uint8Array =>
  Uint8Array.from(
    value
      .toString(16)
      .padStart(length * 2, '0')
      .match(/../g) ?? [],
    pair => parseInt(pair, 16),
  )

/** All numbers of a key's file, however deep they lie. */
function* numbersIn(file: Uint8Array): Generator<bigint> {
  for (let at = 0; at < file.length;) {
    const kind = file[at]!
    let length = file[at + 1]!
    at += 2
    if (length > 0x80) {
      const digits = length - 0x80
      length = Number(numberOf(file.subarray(at, at + digits)))
      at += digits
    }
    const content = file.subarray(at, at + length)
    if (kind === 0x02) yield numberOf(content)
    // Lists and wrapped files. The first byte of a string of bits tells how many are unused.
    else if (kind === 0x30 || kind === 0x04) yield* numbersIn(content)
    else if (kind === 0x03) yield* numbersIn(content.subarray(1))
    at += length
  }
}

const known = new Map<string, Key | undefined>()
function keyOf(text: string): Key | undefined {
  if (!known.has(text)) {
    const file = fromBase64(text.replace(/-----[^-]+-----|\s/g, ''))
    // Versions stand before the modulus.
    const [modulus, open = 0n, ...parts] = [...numbersIn(file)].filter(number => number > 1n)
    known.set(
      text,
      modulus ? { modulus, open, parts, bytes: Math.ceil(modulus.toString(16).length / 2) } : undefined,
    )
  }
  return known.get(text)
}

function power(base: bigint, exponent: bigint, modulus: bigint): bigint {
  let result = 1n
  base %= modulus
  for (const bit of exponent.toString(2)) {
    result = (result * result) % modulus
    if (bit === '1') result = (result * base) % modulus
  }
  return result
}

function opened(cipher: bigint, { parts }: Key): bigint {
  const [, p = 1n, q = 1n, exponentP = 0n, exponentQ = 0n, inverse = 0n] = parts
  const [byP, byQ] = [power(cipher, exponentP, p), power(cipher, exponentQ, q)]
  const between = ((byP - byQ) * inverse) % p
  return byQ + q * (between < 0n ? between + p : between)
}

/** False when the text is too long for the key, or the key is none. */
export function rsaEncryptWithKey(text: string, publicKey: string): string | false {
  const key = keyOf(publicKey)
  const content = new TextEncoder().encode(text)
  if (!key || content.length > key.bytes - 11) return false
  const padding = crypto.getRandomValues(new Uint8Array(key.bytes - content.length - 3))
  for (const [at, byte] of padding.entries()) if (!byte) padding[at] = 1 + (at % 255)
  const block = numberOf(Uint8Array.of(0, 2, ...padding, 0, ...content))
  return toBase64(bytesOf(power(block, key.open, key.modulus), key.bytes))
}

/** False when the text was not made for this key. */
export function rsaDecryptWithKey(cipher: string, privateKey: string): string | false {
  const key = keyOf(privateKey)
  if (!key || key.parts.length < 6) return false
  try {
    const block = bytesOf(opened(numberOf(fromBase64(cipher)), key), key.bytes)
    const end = block.indexOf(0, 2)
    if (block[0] !== 0 || block[1] !== 2 || end < 10) return false
    return new TextDecoder('utf-8', { fatal: true }).decode(block.subarray(end + 1))
  } catch {
    return false
  }
}

export type KeyKind = 'public' | 'private'
export const getRsaKey = (kind: KeyKind): string =>
  atob(kind === 'private' ? settings.keys.utilPrivate : settings.keys.utilPublic)

export const rsaEncrypt = (text: string): string | false => rsaEncryptWithKey(text, getRsaKey('public'))
export const rsaDecrypt = (cipher: string): string | false => rsaDecryptWithKey(cipher, getRsaKey('private'))
