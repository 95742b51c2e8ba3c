import { JSEncrypt } from 'jsencrypt'
import { settings } from '@/settings'

// PKCS#1 v1.5 padding throughout, as the servers expect it.
const withKey = (key: string) => {
  const rsa = new JSEncrypt()
  rsa.setKey(key)
  return rsa
}

export const rsaEncryptWithKey = (text: string, key: string): string | false => withKey(key).encrypt(text)
export const rsaDecryptWithKey = (cipher: string, key: string): string | false => withKey(key).decrypt(cipher)

export type KeyKind = 'public' | 'private'
export const getRsaKey = (kind: KeyKind): string =>
  atob(kind === 'private' ? settings.keys.utilPrivate : settings.keys.utilPublic)

export const rsaEncrypt = (text: string): string | false => rsaEncryptWithKey(text, getRsaKey('public'))
export const rsaDecrypt = (cipher: string): string | false => rsaDecryptWithKey(cipher, getRsaKey('private'))
