/*
 * Checks that findHelp reads on from page to page: a record on the second page is found, and one
 * that stands nowhere gives a success with undefined.
 */
import { expect, it } from 'vitest'
import { done } from '@/common/result'
import type { Next } from '@/composables/usePagedList'
import { findHelp } from './kinds'

it('looks for a record on every page, and says no only after the last', async () => {
  const pages = [['甲', '乙'], ['丙']]
  const load = ({ page }: Next) => {
    const rows = pages[page - 1]!.map(fileTitle => ({ fileTitle }))
    return Promise.resolve(done({ rows, last: page === pages.length }))
  }
  const find = (title: string) => findHelp({ load }, ({ fileTitle }) => fileTitle === title)
  expect(await find('丙')).toEqual(done({ fileTitle: '丙' }))
  expect(await find('丁')).toEqual(done(undefined))
})
