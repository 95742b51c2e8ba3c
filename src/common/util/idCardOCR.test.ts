/*
 * Checks how judge turns status codes and recognised words into a problem text and card fields;
 * the platform modules are mocked because importing the code under test loads them.
 */
import { expect, it, vi } from 'vitest'

vi.mock('@/platform/http', () => ({ send: vi.fn() }))
vi.mock('@/platform/ui', () => ({ toast: vi.fn(), busy: vi.fn() }))
const { judge } = await import('./idCardOCR')

const words = {
  姓名: { words: '甲' },
  出生: { words: 'b' },
  公民身份号码: { words: '1' },
  性别: { words: '男' },
  民族: { words: '汉' },
  住址: { words: 'd' },
}
const good = { image_status: 'normal', idcard_number_type: 1, words_result_num: 6, words_result: words }

// With 住址 empty the name survives, because it was copied before the loop stopped. A count of 5
// blanks the fields without adding a problem.
it.each([
  [good, undefined, '甲'],
  [{ ...good, image_status: 'blurred' }, '身份证模糊', '甲'],
  [{ ...good, idcard_number_type: -1 }, '身份证正面所有字段全为空', ''],
  [{ ...good, idcard_number_type: 3 }, '身份证证号和出生信息不一致', '甲'],
  [{ ...good, words_result: { ...words, 住址: {} } }, '住址识别失败', '甲'],
  [{ ...good, words_result_num: 5 }, undefined, ''],
  [{}, '未知状态', ''],
])('judges an answer', (answer, problem, name) => {
  const judged = judge(answer)
  expect([judged.problem, judged.data.name]).toEqual([problem, name])
})
