/*
 * Checks that a recorded result counts as the chosen one only if status and reason both agree,
 * with the status as number or text.
 */
import { expect, it } from 'vitest'
import { asCode } from '@/common/code'
import { isJudged } from './patrol'

it.each([
  [0, '正常', '正常', true],
  ['0', '正常', '正常', true],
  ['1', '变质', '变质', true],
  ['1', '变质', '正常', false],
  ['1', '变质', '外观破损', false],
])('a tool with status %j (%s) on record has the result %s: %s', (status, reason, chosen, is) => {
  expect(
    isJudged({ id: asCode(1), inspectNum: '', applianceId: '', status: asCode(status), reason }, chosen),
  ).toBe(is)
})
