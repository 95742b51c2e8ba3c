/*
 * Checks which tiles of the 使用管理 group remain for a record without flags, with isSyzx and with
 * isGroup.
 */
import { expect, it, vi } from 'vitest'

vi.mock('@/common/into/api', () => ({}))
vi.mock('@/common/into/userInfo', () => ({}))
/**
 * Imported only here, after both modules that home.ts loads have been replaced by empty ones.
 */
const { tilesFor } = await import('./home')

it.each([
  ['nobody in particular', {}, ['巡检管理', '质量管理']],
  ['somebody of a test centre alone', { isSyzx: 1 }, ['质量管理']],
  ['a group', { isGroup: true }, ['领用单', '作业器具', '巡检管理', '质量管理']],
])('%s sees what the flags of the record allow', (_, user, texts) => {
  const used = tilesFor(user).find(({ title }) => title === '使用管理')
  expect(used?.tiles.map(({ text }) => text)).toEqual(texts)
})
