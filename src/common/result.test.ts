/*
 * Checks the three answers of `isGone`: true, false, and undefined when nobody can tell.
 */
import { expect, it } from 'vitest'
import { done, failed, isGone } from './result'

// The first two replies with status 500 differ only in the body: a code that starts with 'BUS/'
// outweighs the status.
it.each([
  ['it is still there', done({}), false],
  [
    'the server knows no such record',
    failed('refused', '', { status: 500, body: { code: 'BUS/NOT_FOUND' } }),
    true,
  ],
  ['it says so with an answer that is none', failed('refused', '没有找到相关记录'), true],
  ['the server has trouble of its own', failed('refused', '', { status: 500, body: {} }), undefined],
  ['the server is busy', failed('refused', '', { status: 429, body: {} }), undefined],
  ['somebody in between answers', failed('refused', '', { status: 404, body: '<html>' }), undefined],
  ['nobody answers', failed('unanswered', ''), undefined],
])('a record is gone or not: %s', (_, reply, gone) => {
  expect(isGone(reply)).toBe(gone)
})
