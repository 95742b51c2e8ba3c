/*
 * Checks how fateOf decides whether something that went out may go out again, has arrived, must be
 * asked about or has to wait. Each row names a situation, gives the try and states the fate
 * expected for it. fateOf takes plain values, so the answers are built here by hand and no server
 * is involved.
 */
import { expect, it } from 'vitest'
import { fateOf, type Fate } from './operation'
import { done, failed } from './result'

/**
 * Against `before`, the second answer holds exactly one new trace, 'new', and the first holds
 * none.
 */
const [old, made] = [done(['old']), done(['old', 'new'])]
const lost = failed('unanswered', '')
const no = failed('refused', '')
const before = ['old']

it.each<[string, Parameters<typeof fateOf>[0], Fate]>([
  ['an earlier try left nothing', { before, found: old }, 'send'],
  ['an earlier try has arrived', { before, found: made }, 'done'],
  ['nobody knows what was there before it', { found: made }, 'ask'],
  ["an earlier try's record doesn't tell whose it is", { before, found: made, isNobodys: true }, 'ask'],
  ['the server is out of reach', { before, found: lost }, 'wait'],
  ['a question that is refused proves nothing', { before, found: no }, 'send'],
  ['refused', { before, found: old, reply: 'refused' }, 'send'],
  [
    'refused, and nobody can say whether a copy has arrived',
    { before, found: lost, reply: 'refused' },
    'wait',
  ],
  ['only the second copy was refused', { before, found: made, reply: 'refused' }, 'done'],
  [
    "refused, and the new record may be a colleague's",
    { before, found: made, reply: 'refused', tellsLess: true },
    'ask',
  ],
  ['refused, and unknown what was there before', { found: made, reply: 'refused' }, 'send'],
  ['only the answer got lost', { before, found: made, reply: 'unanswered', tellsLess: true }, 'done'],
  ['unanswered, and it may still come', { before, found: old, reply: 'unanswered' }, 'wait'],
])('%s', (_, tried, fate) => expect(fateOf(tried)).toBe(fate))
