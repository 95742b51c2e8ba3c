/*
 * Pins the checksums and the battery curve of protocol 01 to known values.
 */
import { expect, it } from 'vitest'
import { Crc16_Ccitt, GetPowerPercent, SunCheck } from './first'
import { textBytes } from './protocol'

it('checks its frames as the padlocks do', () => {
  expect([Crc16_Ccitt(textBytes('123456789')), Crc16_Ccitt(new Uint8Array())]).toEqual([0x29b1, 0xffff])
  // A sum of 0x0f would give 0xf1, a marker's beginning, so it becomes 0xe1; 0x10 gives 0xf0 and
  // stays.
  expect([0, 0x05, 0x0b, 0x0f, 0x10].map(sum => SunCheck(Uint8Array.of(sum)))).toEqual([
    0, 0xeb, 0xe5, 0xe1, 0xf0,
  ])
})

// For 3800: 40 + floor(10 * 10 / 30) = 43.
it('knows how much is left at so many millivolts', () => {
  const known = {
    2900: 0,
    3000: 0,
    3450: 5,
    3680: 10,
    3700: 13,
    3800: 43,
    3900: 66,
    4000: 82,
    4130: 95,
    4199: 99,
    4200: 100,
    4300: 100,
  }
  expect(Object.keys(known).map(Number).map(GetPowerPercent)).toEqual(Object.values(known))
})
