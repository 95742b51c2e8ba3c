import { ecb } from '@noble/ciphers/aes.js'
import { fromBase64, toBase64 } from '@/platform/encoding'

const toBytes = (text: string) => new TextEncoder().encode(text)

/** AES-128, ECB, PKCS#7: what the servers speak. The key is a text of 16 signs. */
export const aesEncrypt = (text: string, key: string): string =>
  toBase64(ecb(toBytes(key)).encrypt(toBytes(text)))

export const aesDecrypt = (cipher: string, key: string): string =>
  new TextDecoder().decode(ecb(toBytes(key)).decrypt(fromBase64(cipher)))
