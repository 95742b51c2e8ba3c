import { expect, it, vi } from 'vitest'
import type { MediaItem } from '@/common/media'
import { read, write } from '@/common/storage'
import { getAfterDate } from '@/common/public/dates'
import { clearSspPhoto, deletePhotos, savePhotoToSSP } from './album'

const removed: string[] = []
vi.mock('@/platform/files', () => ({
  writeTextFile: async () => undefined,
  removeTextFile: async () => undefined,
  removeFile: async (name: string) => void removed.push(name),
}))

const photo = (filePath: string, days = 14): MediaItem => ({
  type: 3,
  filePath,
  deadTime: getAfterDate(days),
})
const album = () => read('watermarkOffLineArray').map(item => item.filePath)

it('keeps the newest first and drops what has expired', async () => {
  await savePhotoToSSP([photo('old', 0), photo('a', 1)])
  await savePhotoToSSP([photo('b')])
  await clearSspPhoto()
  expect(album()).toEqual(['b', 'a'])
})

it('removes the file of a deleted photo only when no record needs it any more', async () => {
  await savePhotoToSSP([photo('free'), photo('queued')])
  const record = { id: 'd', planId: 'd', tabCurrentIndex: 0 as const, info: {}, queueId: 'q' }
  await write('lineOff_commitPlans_array', [{ ...record, imageList: [photo('queued')] }])
  await deletePhotos([photo('free'), photo('queued')])
  expect([album(), removed]).toEqual([['b', 'a'], []])
  await clearSspPhoto()
  expect(removed).toEqual(['free'])
  await write('lineOff_commitPlans_array', [])
  await clearSspPhoto()
  expect(removed).toEqual(['free', 'queued'])
})
