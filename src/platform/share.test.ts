import { expect, it } from 'vitest'
import { wasOffered } from './apps'

it.each([
  ['a list of apps that its user left, on a phone', new Error('Share canceled'), true],
  ['one in a browser', new DOMException('Share canceled', 'AbortError'), true],
  ['what no app can take', new Error('Failed to find configured root'), false],
])('tells %s: %s', async (_, failure, offered) => {
  expect(await wasOffered(Promise.reject(failure))).toBe(offered)
})
