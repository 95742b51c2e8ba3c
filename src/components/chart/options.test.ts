/*
 * Checks the texts beside bars and the series of a pie as plain data, without drawing a chart.
 */
import { expect, it } from 'vitest'
import { axisName, pie } from './options'

// Two figures or signs count as one letter, so '12.云溪供电公司' is 8 wide and keeps one line. The last
// name has 20 letters: 15 and the ellipsis make 16, split 8 and 8.
it.each([
  ['云溪供电公司', '云溪供电公司'],
  ['12.云溪供电公司', '12.云溪供电公司'],
  ['云溪供电公司配电运检部', '云溪供电公司\n配电运检部'],
  ['云溪供电公司配电运检部城东配电运维管理所', '云溪供电公司配电\n运检部城东配电…'],
])('writes %s beside its bar in two lines at most', (name, shown) => expect(axisName(name)).toBe(shown))

it('writes the same beside the parts of a whole, whether they are counted in numbers or in text', () => {
  const parts = (...counts: unknown[]) =>
    pie(counts.map((value, at) => ({ name: `${at}`, value: value as number }))).series
  // The text '0' is truthy and would stay as a slice if the counts were not turned into numbers
  // before the empty ones are dropped.
  expect(parts('120', '80', '0')).toEqual(parts(120, 80, 0))
})

it('gives each of many parts the room of its share', () => {
  const series = (count: number) =>
    pie(Array.from({ length: count }, (_, at) => ({ name: `${at}`, value: at ? 1 : 99 }))).series
  // Up to five slices get at least 8 degrees each. With 45 that would take 360, the whole circle,
  // and hide the share of the large one.
  expect([series(5), series(45)]).toMatchObject([[{ minAngle: 8 }], [{ minAngle: 0 }]])
})
