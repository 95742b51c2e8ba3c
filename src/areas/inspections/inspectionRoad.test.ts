/*
 * Tries what is left to file when an inspection has gone out and its entry was changed afterwards.
 * Each case lays its changes over `visit` and has `rest` compare the outcome with `sent`.
 */
import { expect, it } from 'vitest'
import { inspectionRoad } from './inspectionRoad'

const photo = (fileId: string) => ({ type: 0 as const, filePath: fileId, fileId })
/**
 * All faults cite the same clause, so their people decide whether one is filed already.
 */
const fault = (remark: string, picture: string, ...people: string[]) => ({
  regulationId: 'clause',
  remark,
  imageList: [photo(picture)],
  violators: people.map(personId => ({ personId })),
  share: [{ id: 'director' }],
})
const visit = {
  queueId: '',
  info: {},
  proposalDescribe: '加强监护',
  imageList: [photo('site')],
  problems: [],
  violations: [fault('未挂接地线', 'old', 'lin')],
  sharedImplicators: [{ personId: 'director' }],
  sourceIndex: 1,
}
const sent = {
  path: '',
  body: {
    proposalDescribe: '加强监护',
    attachmentIds: ['site'],
    problems: [],
    violations: [
      {
        regulationId: 'clause',
        attachmentIds: ['old'],
        violators: [{ personId: 'lin' }],
        sharedImplicators: [{ personId: 'director' }],
      },
    ],
    sharedImplicators: [{ personId: 'director' }],
  },
}
/**
 * With only the text changed, the violation stays with the filed inspection, and the director goes
 * too, as no remaining violation names him.
 */
const none = { violations: [], sharedImplicators: [] }
/**
 * Lin is in `sent` under this clause, so only chen remains, without the director, who is there
 * already as well.
 */
const others = { violations: [{ violators: [{ personId: 'chen' }], share: [] }], sharedImplicators: [] }

it.each([
  ['a text of its own', { proposalDescribe: '立即停工' }, { imageList: [{ filePath: 'site' }], ...none }],
  ['a filed violation', { violations: [fault('小号侧未挂接地线', 'new', 'lin')] }, undefined],
  [
    'who else is at fault',
    { violations: [fault('未挂接地线', 'new', 'lin', 'chen')] },
    { imageList: [], ...others },
  ],
])('files what was corrected after an inspection had arrived, and nobody twice: %s', async (_, now, left) => {
  const rest = await inspectionRoad.rest({ ...visit, ...now }, sent, [], async () => undefined)
  expect(rest).toMatchObject(left ? { data: { here: left } } : { data: { none: {} } })
})
