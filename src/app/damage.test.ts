import 'fake-indexeddb/auto'
import { expect, it, vi } from 'vitest'
import { hearServerDay } from '@/common/serverDay'
import { peek, write } from '@/common/storage'
import { tellDamage } from './damage'

vi.stubGlobal('window', globalThis)

const day = 86_400_000
/** The app starts on a day that the server has told before, after so many days. */
async function startAfter(days: number): Promise<number> {
  hearServerDay(new Date(Date.now() + days * day).toUTCString())
  await tellDamage([])
  return peek('damagedFiles').length
}

it('keeps a damaged file, and the photos that it names, for thirty days although the phone had lost its clock', async () => {
  await write('damagedFiles', [{ file: 'f', text: '', time: 0, heardBefore: '' }])
  expect([await startAfter(0), await startAfter(28), await startAfter(30)]).toEqual([1, 1, 0])
})
