import { ecb } from '@noble/ciphers/aes.js'

const toBytes = (text: string) => new TextEncoder().encode(text)

export function toBase64(bytes: Uint8Array): string {
  let text = ''
  for (let at = 0; at < bytes.length; at += 0x8000)
    text += String.fromCharCode(...bytes.subarray(at, at + 0x8000))
  return btoa(text)
}

export const fromBase64 = (text: string): Uint8Array =>
  Uint8Array.from(atob(text), sign => sign.charCodeAt(0))

/** AES-128, ECB, PKCS#7: what the servers speak. The key is a text of 16 signs. */
export const aesEncrypt = (text: string, key: string): string =>
  toBase64(ecb(toBytes(key)).encrypt(toBytes(text)))

export const aesDecrypt = (cipher: string, key: string): string =>
  new TextDecoder().decode(ecb(toBytes(key)).decrypt(fromBase64(cipher)))
