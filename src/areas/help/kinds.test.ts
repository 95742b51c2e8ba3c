import { expect, it } from 'vitest'
import { done } from '@/common/result'
import type { Next } from '@/composables/usePagedList'
import { isListed } from './kinds'

it('looks for a record on every page, and says no only after the last', async () => {
  const pages = [['甲', '乙'], ['丙']]
  const load = ({ page }: Next) => {
    const rows = pages[page - 1]!.map(fileTitle => ({ fileTitle }))
    return Promise.resolve(done({ rows, last: page === pages.length }))
  }
  expect(await isListed({ load }, { fileTitle: '丙' })).toBe(true)
  expect(await isListed({ load }, { fileTitle: '丁' })).toBe(false)
})
