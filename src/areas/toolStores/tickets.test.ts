/*
 * Checks how judge weighs taken tools against a ticket that needs two grounding wires and one tool
 * of the kind gloves.
 */
import { expect, it } from 'vitest'
import { settings } from '@/settings'
import { judge, type TicketAppliance } from './tickets'

const wire = settings.groundWireCategoryId
/**
 * One amount is text and the other a number, as judge has to cope with both.
 */
const kinds = [
  [wire, '2'],
  ['gloves', 1],
].map(([categoryId, aCount]) => ({ categoryId, specId: 's', aCount })) as TicketAppliance[]
const tools = (text: string) =>
  text.split(' ').map((name, at) => ({ id: `${at}`, categoryId: name === 'wire' ? wire : name, specId: 's' }))

// Three wires with two gloves give "others", as "wires" requires that nothing else is over. A
// single wire is partial because gloves are lacking entirely, not because the second wire is.
it.each([
  ['wire wire gloves', undefined, false],
  ['wire wire wire gloves', 'wires', false],
  ['wire wire wire', 'wires', true],
  ['wire wire gloves gloves', 'others', false],
  ['wire wire wire gloves gloves', 'others', false],
  ['wire', undefined, true],
  // A kind that nobody bound is not counted.
  ['wire wire gloves rod rod', undefined, false],
])('%s: too many %s, something missing %s', (taken, tooMany, isPartial) =>
  expect(judge(tools(taken), kinds)).toEqual({ tooMany, isPartial }),
)
