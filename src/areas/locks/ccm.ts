import { cbc, ctr } from '@noble/ciphers/aes.js'
import { concatBytes, equalBytes } from '@noble/ciphers/utils.js'

interface Secret {
  key: Uint8Array
  nonce: Uint8Array
  /** Sealed along with the message, without being sent. */
  associated: Uint8Array
  tagLength: number
}

const block = 16
const nothing = new Uint8Array(block)
const filled = (bytes: Uint8Array) => concatBytes(bytes, new Uint8Array(-bytes.length & (block - 1)))

/** The first block of the chain, or of the key stream. */
function firstBlock(flags: number, nonce: Uint8Array, length: number): Uint8Array {
  const bytes = new Uint8Array(block)
  new DataView(bytes.buffer).setUint32(block - 4, length)
  bytes.set(nonce, 1)
  bytes[0] = flags + (14 - nonce.length)
  return bytes
}

const stream = ({ key, nonce }: Secret, bytes: Uint8Array) => ctr(key, firstBlock(0, nonce, 0)).encrypt(bytes)

/** AES-CCM: the message enciphered, and a tag behind it. */
export function seal(secret: Secret, message: Uint8Array): Uint8Array {
  const { key, nonce, associated, tagLength } = secret
  const flags = (associated.length ? 64 : 0) + (tagLength - 2) * 4
  const chain = concatBytes(
    firstBlock(flags, nonce, message.length),
    associated.length ? filled(concatBytes(Uint8Array.of(0, associated.length), associated)) : associated,
    filled(message),
  )
  const tag = cbc(key, nothing, { disablePadding: true }).encrypt(chain).subarray(-block)
  const sealed = stream(secret, concatBytes(tag, message))
  return concatBytes(sealed.subarray(block), sealed.subarray(0, tagLength))
}

/** Nothing when the tag does not fit. */
export function open(secret: Secret, sealed: Uint8Array): Uint8Array | undefined {
  const message = stream(
    secret,
    concatBytes(nothing, sealed.subarray(0, Math.max(0, sealed.length - secret.tagLength))),
  ).subarray(block)
  return equalBytes(seal(secret, message), sealed) ? message : undefined
}
