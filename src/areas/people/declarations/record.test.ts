/*
 * Pins down how a candidate's standing follows from reviews, exam results, unsaved papers and the
 * outcome of the whole declaration. It also covers writing one review among others and the pass
 * mark.
 */
import { expect, it } from 'vitest'
import {
  candidatesOf,
  isPassed,
  resultOf,
  withReview,
  type Declared,
  type ExamResult,
  type TaskRecord,
} from './record'

/**
 * Person a is declared for two titles, so an id alone does not identify a candidate.
 */
const declared: Declared[] = [
  { personId: 'a', title: 'DIRECTOR' },
  { personId: 'a', title: 'SIGNER' },
  { personId: 'b', title: 'DIRECTOR' },
]
const passed = { examScore: '92' } as ExamResult

// Each row gives a name, the arguments of candidatesOf and the standings in the order of
// `declared`. In appointment mode a refused candidate is dropped, which is why one row expects two
// standings. Results come from the second record unless they are passed in. A rejection as a whole
// replaces only standings that begin with 待, so 已审核 remains; a withdrawal replaces them all.
it.each<[string, Parameters<typeof candidatesOf>, string[]]>([
  ['nobody has looked', [declared, 'review', []], ['待审核', '待审核', '待审核']],
  [
    'each title is reviewed by itself',
    [declared, 'review', [{ taskId: '1', variableMap: { directorTctpPermitResult: { a: true, b: 0 } } }]],
    ['已审核', '待审核', '已驳回'],
  ],
  [
    'one exam counts for both titles, and who was refused is not examined',
    [
      declared,
      'appointment',
      [{ taskId: '1', variableMap: { directorTctpPermitResult: { a: 1, b: false } } }],
      { a: passed },
    ],
    ['已评聘', '已评聘'],
  ],
  [
    'what was entered here counts before it is saved',
    [declared, 'appointment', [], {}, { b: { mode: '', examScore: '0', photos: [] } }],
    ['待评聘', '待评聘', '已评聘'],
  ],
  [
    'read afterwards it still says who was refused',
    [
      declared,
      'reading',
      [
        { taskId: '1', variableMap: { directorTctpPermitResult: { b: false } } },
        { taskId: '2', variableMap: { personTctpPermitResult: { a: passed } } },
      ],
    ],
    ['已评聘', '已评聘', '已驳回'],
  ],
  [
    'withdrawn, it says so of everybody',
    [declared, 'reading', [], {}, {}, { auditType: '已撤销', auditTypeId: 'Revoke' }],
    ['已撤销', '已撤销', '已撤销'],
  ],
  [
    'refused as a whole, nobody waits any more',
    [
      declared,
      'reading',
      [{ taskId: '1', variableMap: { directorTctpPermitResult: { a: true } } }],
      {},
      {},
      { auditType: '已拒绝', auditTypeId: 'Reject' },
    ],
    ['已审核', '已拒绝', '已拒绝'],
  ],
])('%s', (_, given, standings) => {
  expect(candidatesOf(...given).map(each => each.standing)).toEqual(standings)
})

it('keeps what other reviewers wrote', () => {
  const [first] = declared as [Declared]
  // Person a has already been approved as SIGNER; refusing the same person as DIRECTOR must leave
  // that alone, and b's result too.
  const before: TaskRecord['variableMap'] = {
    directorTctpPermitResult: { b: false },
    signerTctpPermitResult: { a: true },
  }
  expect(withReview(before, first, { agrees: false, opinion: '证书过期' })).toEqual({
    directorTctpPermitResult: { b: false, a: false },
    directorTctpPermitOpinion: { a: '证书过期' },
    signerTctpPermitResult: { a: true },
  })
})

// An empty or unreadable score parses to NaN, and NaN >= 90 is false, so it fails without a
// special case.
it.each([
  ['89.5', false],
  ['90', true],
  ['', false],
  ['abc', false],
])('the score %s passes: %s', (examScore, qualified) => {
  expect(isPassed(examScore)).toBe(qualified)
  expect(resultOf({ examScore, photos: [] })).toMatchObject({ examQualified: qualified, signer: qualified })
})
