import { aesDecrypt, aesEncrypt } from '@/common/cipher/aes'
import { sha256Hex } from '@/common/cipher/digest'
import { getUUID } from '@/common/cipher/random'
import { rsaDecryptWithKey, rsaEncryptWithKey } from '@/common/cipher/rsa'
import { now } from '@/platform/clock'
import { replyOf } from '@/platform/encoding'
import { settings } from '@/settings'

const json = (value: unknown) =>
  JSON.stringify(value, (_, member: unknown) => (member === null ? undefined : member))

function getQueryObject(query: string): Record<string, string> {
  // A plus stands for itself, as in a time zone, not for a blank.
  const pairs = query.slice(query.lastIndexOf('?') + 1).replaceAll('+', '%2B')
  return Object.fromEntries(new URLSearchParams(pairs))
}

interface Sealed {
  url: string
  body: string
  headers: Record<string, string>
}

/** Query and body travel encrypted under a key of their own, which only the server can unwrap. */
export function encryptAndAddHeader(url: string, data: object): Sealed {
  const key = getUUID()
  const [path = '', query = ''] = url.split('?')
  const timestamp = String(Math.floor(now() / 1000) * 1000)
  const wrapped = rsaEncryptWithKey(key, settings.keys.serverPublic)
  if (!wrapped) throw new Error('The key of the main server is missing or unusable')
  return {
    url: `${path}?0=${encodeURIComponent(aesEncrypt(json(getQueryObject(query)), key))}`,
    body: aesEncrypt(json(data), key),
    headers: {
      key: wrapped,
      timestamp,
      requestId: key,
      sign: sha256Hex(key + timestamp + settings.signText),
    },
  }
}

/** A plain reply may have a member "key" of its own, as that of a captcha does. */
export const isSealed = (body: unknown): body is { key: string; data?: string } =>
  typeof body === 'object' &&
  body !== null &&
  'key' in body &&
  !!body.key &&
  typeof body.key === 'string' &&
  ('data' in body || Object.keys(body).length === 1)

/** The content of a sealed reply. Throws when it can't be opened. */
export function decryptRes(body: { key: string; data?: string }): unknown {
  const key = rsaDecryptWithKey(body.key, settings.keys.appPrivate)
  if (!key) throw new Error('unknown key')
  // Some operations have nothing to say.
  return body.data ? replyOf(aesDecrypt(body.data, key)) : undefined
}
