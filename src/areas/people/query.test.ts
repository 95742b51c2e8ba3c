/*
 * Checks how a worker is described with a full path and with neither path nor account. The session
 * is mocked to have nobody signed in.
 */
import { expect, it, vi } from 'vitest'

vi.mock('@/common/session', () => ({ personInfo: () => undefined }))
// Can stay empty: each worker brings a discriminatorText, so the head looks up no title.
vi.mock('@/common/businessServiceZQ/dictionary', () => ({}))
const { workerHead, workerNote } = await import('./query')

it('tells people of the same name apart by unit and account, as far as they are told', () => {
  const worker = (userAccount?: string, pathName?: string) => ({
    person: { id: 'p', name: '黄涛', userAccount },
    group: { pathName },
    discriminatorText: '主业人员',
  })
  const one = worker('yx1', '省电力公司/云溪供电公司/配电运检部/配电一班')
  expect(workerHead.where!(one)).toEqual(['主业人员', '云溪供电公司', '配电一班', 'yx1'])
  expect(workerNote(one)).toBe('yx1 省电力公司/云溪供电公司/配电运检部/配电一班')
  expect(workerHead.where!(worker()).filter(Boolean)).toEqual(['主业人员'])
})
