/*
 * Checks the texts of returnedText for a full return, for tools not yet recognised and for tools
 * of another store.
 */
import { expect, it } from 'vitest'
import { returnedText } from './returning'

const glove = { id: '1', stationName: '1号库房' }
const wire = { id: '2', stationName: '1号库房' }
const rod = { id: '3', stationName: '6号库房' }
const all = [glove, wire, rod]

// In the last row all three are recognised but only two sent, so rod is left over and its store is
// named.
it.each([
  [all, all, '入库成功'],
  [[glove], [glove], '需所有器具识别完成'],
  [[glove, wire], all, '另有1件未归还，请到所属库房归还：6号库房'],
])('whoever brought some tools back reads what keeps the others out (%#)', (sent, recognised, says) =>
  expect(returnedText(sent, all, recognised)).toContain(says),
)
