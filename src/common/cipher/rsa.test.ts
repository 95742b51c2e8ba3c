/*
 * Tries the app's own RSA with key pairs that Node generates at load. Texts sealed by the app or
 * by Node must open again, and a text or key that doesn't fit must give false instead of an
 * exception.
 */
import { constants, generateKeyPairSync, publicEncrypt } from 'node:crypto'
import { expect, it } from 'vitest'
import { rsaDecryptWithKey, rsaEncryptWithKey } from './rsa'

const pairs = [512, 1024].flatMap(modulusLength =>
  (['pkcs8', 'pkcs1'] as const).map(type => {
    const { publicKey, privateKey } = generateKeyPairSync('rsa', {
      modulusLength,
      publicKeyEncoding: { type: type === 'pkcs8' ? 'spki' : 'pkcs1', format: 'pem' },
      privateKeyEncoding: { type, format: 'pem' },
    })
    return [modulusLength, type, publicKey, privateKey] as const
  }),
)
const padding = constants.RSA_PKCS1_PADDING

it.each(pairs)('%i bits, %s: understands servers and is understood', (bits, _, publicKey, privateKey) => {
  for (const text of ['', '密码 Anquan#2469', 'x'.repeat(bits / 8 - 11)]) {
    // Each time with another padding, and numbers of another length.
    for (let turn = 0; turn < 20; turn++) {
      const own = Buffer.from(rsaEncryptWithKey(text, publicKey) || '', 'base64')
      expect(rsaDecryptWithKey(own.toString('base64'), privateKey)).toBe(text)
      const theirs = publicEncrypt({ key: publicKey, padding }, Buffer.from(text)).toString('base64')
      expect(rsaDecryptWithKey(theirs, privateKey)).toBe(text)
    }
  }
  // The padding takes at least 11 bytes: 512 bits are 64 bytes and leave 53 for the text, so 54
  // fail.
  expect(rsaEncryptWithKey('x'.repeat(bits / 8 - 10), publicKey)).toBe(false)
})

it('says so when a key or a text is none', () => {
  // Both pairs have 512 bits, so the length of the cipher can't give the wrong key away; the
  // number's size or the padding must.
  const [[, , publicKey, privateKey], [, , other]] = [pairs[0]!, pairs[1]!]
  expect(rsaEncryptWithKey('a', '')).toBe(false)
  expect(rsaDecryptWithKey(rsaEncryptWithKey('a', other) || '', privateKey)).toBe(false)
  expect(rsaDecryptWithKey('?', privateKey)).toBe(false)
  // A public key's file holds no primes to reckon with.
  expect(rsaDecryptWithKey('YWJj', publicKey)).toBe(false)
})
