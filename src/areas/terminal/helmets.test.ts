/*
 * Checks how helmet codes are read from QR texts, moved between members and merged with the
 * server's bindings. The queries and calls are replaced by empty modules, since only pure
 * functions are used here.
 */
import { expect, it, vi } from 'vitest'

vi.mock('@/common/businessServiceZQ/queries', () => ({}))
vi.mock('./calls', () => ({}))
const { helmetIn, withHelmet, withStored } = await import('./helmets')

/**
 * Without a third argument `stored` equals `devCode`, which means that nothing waits to be
 * submitted.
 */
const member = (perId: string, devCode = '', stored = devCode) => ({ perId, perName: perId, devCode, stored })
const codes = (team: { devCode: string }[]) => team.map(each => each.devCode).join()

it.each([
  ['{"devType":"helmet","devCode":"8613"}', '8613'],
  ['{"devType":"camera","devCode":"8613"}', undefined],
  ['{8613}', undefined],
  ['RY:worker1', undefined],
])('%s names the helmet %s', (text, code) => expect(helmetIn(text)).toBe(code))

it('a helmet moves from one member to another', () => {
  expect(codes(withHelmet([member('a', '1'), member('b', '2'), member('c')], 'c', '1'))).toBe(',2,1')
})

// Member a has no change and takes the later of its two bindings, 6. The others differ from what
// was stored, so 9, the removed helmet and 8 all stay.
it('what the server knows comes in, and what was not submitted yet stays', () => {
  const team = [member('a', '1'), member('b', '9', '2'), member('c', '', '3'), member('d', '8', '')]
  const bindings = [member('a', '5'), member('b', '2'), member('c', '3'), member('a', '6')]
  expect(codes(withStored(team, bindings))).toBe('6,9,,8')
})

// In the second case the server gives 4 to b, but d has scanned it and not sent it yet, so b loses
// it again.
it('what a colleague has unbound or handed on meanwhile is not bound again', () => {
  const team = [member('a', '1'), member('b', '2'), member('c'), member('d', '4', '')]
  expect(codes(withStored(team, [member('c', '1')]))).toBe(',,1,4')
  expect(codes(withStored(team, [member('a', '1'), member('b', '4')]))).toBe('1,,,4')
})
