/*
 * Checks seal and open against Node's own aes-128-ccm on random input, for each message length
 * from 0 to 69 and three tag lengths.
 */
import { createCipheriv, randomBytes } from 'node:crypto'
import { expect, it } from 'vitest'
import { open, seal } from './ccm'

it('seals and opens as every AES-CCM does', () => {
  for (let length = 0; length < 70; length++)
    for (const tagLength of [4, 8, 16]) {
      // Nonces run from 7 to 13 bytes and associated data from 0 to 19, which also covers its
      // absence.
      const [key, nonce, associated, message] = [16, 7 + (length % 7), length % 20, length].map(size =>
        Uint8Array.from(randomBytes(size)),
      ) as [Uint8Array, Uint8Array, Uint8Array, Uint8Array]
      const node = createCipheriv('aes-128-ccm', key, nonce, { authTagLength: tagLength })
      if (associated.length) node.setAAD(associated, { plaintextLength: length })
      const body = node.update(message)
      node.final()
      const secret = { key, nonce, associated, tagLength }
      const sealed = seal(secret, message)
      expect(sealed).toEqual(Uint8Array.from([...body, ...node.getAuthTag()]))
      expect(open(secret, sealed)).toEqual(message)
      // The tag stands right behind the message, so this flips a bit in its first byte.
      sealed[length] = sealed[length]! ^ 1
      expect(open(secret, sealed)).toBeUndefined()
    }
  const secret = { key: randomBytes(16), nonce: randomBytes(12), associated: randomBytes(14), tagLength: 4 }
  // Three bytes can't hold a tag of four.
  expect(open(secret, randomBytes(3))).toBeUndefined()
})
