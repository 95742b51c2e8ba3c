/*
 * Opens the requests that the app sealed and seals replies for it. Each sealed message has its own
 * AES key, which travels beside it under RSA: `openRequest` unwraps it with the sandbox's private
 * key, `sealReply` wraps a new one with the app's public key.
 */
import { aesDecrypt, aesEncrypt } from '../../src/common/cipher/aes'
import { sha256Hex } from '../../src/common/cipher/digest'
import { randomString } from '../../src/common/cipher/random'
import { rsaDecryptWithKey, rsaEncryptWithKey } from '../../src/common/cipher/rsa'
import { settings } from '../../src/settings'
import { refuse, type Json } from './routes'
import { written } from './strict'

const parse = (text: string): Json => (text ? (JSON.parse(text) as Json) : {})

/** Query and body as they were before the app sealed them; plain ones as they are. */
export function openRequest(headers: Record<string, string>, query: URLSearchParams, body: string) {
  const plain = () => ({
    query: Object.fromEntries(query),
    body: body.startsWith('{') || body.startsWith('[') ? parse(body) : {},
  })
  // The `key` header alone tells a sealed request from a plain one.
  if (!headers.key) return plain()
  const { requestid = '', timestamp = '', sign } = headers
  if (sign !== sha256Hex(requestid + timestamp + settings.signText)) refuse(403, '签名错误')
  const key = rsaDecryptWithKey(headers.key, process.env.SANDBOX_SERVER_RSA_PRIVATE!)
  // An empty result means that the key couldn't be unwrapped, so nothing is decrypted with it.
  if (!key) refuse(400, '请求无法解密')
  return {
    query: parse(aesDecrypt(query.get('0') ?? '', key)) as Record<string, string>,
    body: body ? parse(aesDecrypt(body, key)) : {},
  }
}

export function sealReply(content: unknown): Json {
  const key = randomString(16)
  return {
    key: rsaEncryptWithKey(key, process.env.SANDBOX_APP_RSA_PUBLIC!),
    data: aesEncrypt(typeof content === 'string' ? content : written(content), key),
  }
}
