/*
 * Checks how long photos stay in the album and which files the start removes. The platform's files
 * are a plain list of names here, while the album and the records go through the real storage
 * module. Its contents pass from one test to the next, so tests empty what would disturb them.
 */
import { expect, it, vi } from 'vitest'
import type { MediaItem } from '@/common/media'
import { read, write } from '@/common/storage'
import { getAfterDate } from '@/common/public/dates'
import { hearServerDay } from '@/common/serverDay'
import { clearSspPhoto, deletePhotos, savePhotoToSSP } from './album'

let files: string[] = []
vi.mock('@/platform/files', () => ({
  listFiles: async () => files,
  writeTextFile: async () => undefined,
  removeTextFile: async () => undefined,
  removeFile: async (name: string) => void (files = files.filter(file => file !== name)),
}))

/**
 * The end is counted from the phone's own day, so -8800 days, some 24 years back, stands for a
 * clock that is far behind.
 */
const photo = (filePath: string, days = 14): MediaItem => ({
  type: 3,
  filePath,
  deadTime: getAfterDate(days),
})
const album = () => read('watermarkOffLineArray').map(item => item.filePath)

/** The app starts on a day that the server has told before, after so many days. */
async function startAfter(days: number): Promise<void> {
  // The server's day comes as text in the form of an HTTP date header. 86,400,000 milliseconds are
  // one day.
  hearServerDay(new Date(Date.now() + days * 86_400_000).toUTCString())
  await clearSspPhoto()
}

it.each([
  ['right', 14],
  ['in 2002', -8800],
])('with a clock that was %s a photo stays for two weeks of the server, the newest first', async (_, end) => {
  await write('watermarkOffLineArray', [])
  await startAfter(0)
  await savePhotoToSSP([photo('a', end), photo('b', end)])
  await savePhotoToSSP([photo('c', end)])
  for (const days of [0, 1, 13]) {
    await startAfter(days)
    // Each batch is reversed and put in front: a and b give b, a, then c comes before them.
    expect(album()).toEqual(['c', 'b', 'a'])
  }
  await startAfter(14)
  expect(album()).toEqual([])
})

it('does not believe a clock that is ahead', async () => {
  await savePhotoToSSP([photo('a')])
  await startAfter(1)
  // Moves only the phone's clock; the server's day stays as last heard.
  vi.setSystemTime(Date.now() + 40 * 86_400_000)
  await clearSspPhoto()
  expect(album()).toEqual(['a'])
  vi.useRealTimers()
  await write('watermarkOffLineArray', [])
})

it('removes the files that no album and no record needs any more', async () => {
  files = ['1-a.jpg', '2-b.jpg', '3-c.jpg', '4-d.jpg']
  await savePhotoToSSP([photo('1-a.jpg'), photo('2-b.jpg')])
  const record = { id: 'd', planId: 'd', tabCurrentIndex: 0 as const, info: {}, queueId: 'q' }
  const entry = { ...record, imageList: [photo('2-b.jpg'), photo('3-c.jpg')] }
  await write('lineOff_commitPlans_array', [entry])
  // Photo b leaves the album, but the queued record still names it, so only d goes.
  await deletePhotos([photo('2-b.jpg')])
  await clearSspPhoto()
  expect(files).toEqual(['1-a.jpg', '2-b.jpg', '3-c.jpg'])

  // Sent: only the history knows them.
  await write('lineOff_commitPlans_array', [])
  const sent = { queueId: 'q', dataType: 0 as const, success: true, successText: '', operateTime: '' }
  await write('lineOff_uploadHistory', [{ ...sent, param: { ...entry } }])
  // While a damaged file is put aside nothing is removed, though only the history still names b
  // and c.
  await write('damagedFiles', [{ file: 'f', text: '', time: 0 }])
  await clearSspPhoto()
  expect(files).toHaveLength(3)
  await write('damagedFiles', [])
  await clearSspPhoto()
  expect(files).toEqual(['1-a.jpg'])
})
