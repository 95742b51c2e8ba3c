/*
 * Runs the storage module on an in-memory IndexedDB and checks what survives restarts, damaged
 * files and a key store that does not answer. A test starts the app, writes, spoils a file or
 * silences a database, then starts again and compares what is read and which damages are told. The
 * database is not emptied between tests, so records and files of one test are still there in the
 * next ones.
 */
import 'fake-indexeddb/auto'
import { beforeEach, expect, it, vi } from 'vitest'

// A fresh copy of the module is an app that was killed and started again.
const startApp = async () => {
  // Drops the loaded modules, so the import below evaluates storage anew with nothing in memory.
  // The fake database hangs on the global object and stays, as a disk would.
  vi.resetModules()
  const storage = await import('.')
  const damages = await storage.openStorage()
  return { ...storage, damages }
}

// Code that looks for indexedDB on window finds the fake one, which the first import puts on the
// global object.
beforeEach(() => vi.stubGlobal('window', globalThis))

it('has everything that was awaited after the app was killed, the last value of each key', async () => {
  const first = await startApp()
  // These two writes are not awaited. That 'two!' is found after the restart shows that a change
  // sees the writes before it and that awaiting it is enough for them too.
  void first.write('saveUrl', 'one')
  void first.write('saveUrl', 'two')
  await first.change('saveUrl', old => old + '!')
  const second = await startApp()
  expect(second.read('saveUrl')).toBe('two!')
  await second.remove('saveUrl')
  expect((await startApp()).read('saveUrl')).toBe('')
})

it('is signed out when it was installed anew, also where the key store has outlived it', async () => {
  const first = await startApp()
  await first.write('lgmessage', 'token')
  await first.write('saveUrl', 'here')
  const second = await startApp()
  expect(second.read('lgmessage')).toBe('token')
  // With the saveUrl file gone and the token still in the key store, the phone looks like one with
  // a new installation. The token must then no longer count.
  await second.remove('saveUrl')
  expect((await startApp()).read('lgmessage')).toBe('')
})

it('does not change with the object that was written or read', async () => {
  const storage = await startApp()
  // A list under a text key, because a string could not be altered afterwards. The casts only
  // quiet the type checker.
  const list = ['a'] as unknown as string
  await storage.write('saveUrl', list)
  ;(list as unknown as string[]).push('b')
  ;(storage.read('saveUrl') as unknown as string[]).push('c')
  expect(storage.read('saveUrl')).toEqual(['a'])
})

const queued = (queueId: string) => ({ queueId, imageList: [] }) as never
const copyOf = (file: string) => file.replace('keys', 'copies')
/**
 * The name of a file is the key, an encoded @ and the owner, so each owner has files of their own.
 */
const queueFile = 'keys/lineOff_commitPlans_array%40me.json'
it.each([
  ['cut off', '[{"queueId":"1","ima'],
  ['empty', ''],
  ['of another form', '{"1":{}}'],
  ['mixed with something else', '[null,{"queueId":"3","imageList":[]},7]'],
])('has all records although their file is %s, and says so', async (_, text) => {
  const first = await startApp()
  first.setOwner('me')
  await first.write('lineOff_commitPlans_array', [queued('1')])
  await first.write('lineOff_commitPlans_array', [queued('1'), queued('2')])
  const { readTextFile, writeTextFile } = await import('@/platform/files')
  // The copy can lag behind the awaited write. Spoiling the file before the copy has record 2
  // would restore record 1 alone.
  await vi.waitFor(async () => expect(await readTextFile(copyOf(queueFile))).toContain('"2"'))
  await writeTextFile(queueFile, text)
  // No key has this name, so its damage must not appear among the damages below.
  await writeTextFile('keys/ofAnOlderVersion.json', text)

  const second = await startApp()
  // In the last case the null makes the list not whole, so the copy with records 1 and 2 takes its
  // place. Record 3 is then found only in the text that damagedFiles keeps.
  expect(second.damages).toEqual([{ name: 'lineOff_commitPlans_array', isRestored: true }])
  second.setOwner('me')
  expect(second.read('lineOff_commitPlans_array').map(entry => entry.queueId)).toEqual(['1', '2'])
  expect(second.read('damagedFiles').at(-1)?.text).toBe(text)
  // Another start finds the file repaired and tells nothing.
  expect((await startApp()).damages).toEqual([])
})

it('tells once of a file of which nothing is left', async () => {
  const { writeTextFile } = await import('@/platform/files')
  // The text can't be parsed and this owner has no copy yet, so there is nothing to restore from.
  await writeTextFile('keys/formDrafts%40me.json', '{')
  expect((await startApp()).damages).toEqual([{ name: 'formDrafts', isRestored: false }])
  expect((await startApp()).damages).toEqual([])
})

it('keeps drafts so that only this phone can read them', async () => {
  const { readTextFile, writeTextFile } = await import('@/platform/files')
  const files = ['keys/formDrafts%40me.json', 'copies/formDrafts%40me.json']
  const seen = () => Promise.all(files.map(readTextFile)).then(texts => texts.join())
  const first = await startApp()
  first.setOwner('me')
  await first.write('formDrafts', { old: { idNumber: '430102' } })
  await vi.waitFor(async () => expect(await readTextFile(files[1]!)).toBeTruthy())
  const copy = await readTextFile(files[1]!)
  await first.change('formDrafts', old => ({ ...old, fresh: { idNumber: '430103' } }))
  // Waits until the copy differs from its first text. Only then do both files hold the fresh
  // draft, which the check for readable text and the restoring below rely on.
  await vi.waitFor(async () => expect(await readTextFile(files[1]!)).not.toBe(copy))
  expect(await seen()).not.toContain('idNumber')

  // Both files have to be good for something.
  await writeTextFile(files[0]!, 'x')
  const second = await startApp()
  expect(second.damages).toEqual([{ name: 'formDrafts', isRestored: true }])
  second.setOwner('me')
  expect(second.read('formDrafts')).toEqual({ old: { idNumber: '430102' }, fresh: { idNumber: '430103' } })
})

it.each(['teamPeople', 'lessonStudies'] as const)('keeps ID numbers in %s from other eyes', async name => {
  const { readTextFile } = await import('@/platform/files')
  const app = await startApp()
  app.setOwner('me')
  await app.write(name, [{ idNumber: '430104' }] as never)
  expect(await readTextFile(`keys/${name}%40me.json`)).not.toContain('430104')
})

/** The key store does not answer so many times. */
function silence(times: number) {
  // Taken before the spy replaces it, and bound, because open needs its database factory as this.
  const open = indexedDB.open.bind(indexedDB)
  return vi.spyOn(indexedDB, 'open').mockImplementation((name, version) => {
    // The count goes down only for the database named keys; others open as usual. With 1 the first
    // attempt throws and the second passes, and Infinity never runs out.
    if (name === 'keys' && times-- > 0) throw new Error('busy')
    return open(name, version)
  })
}

it('keeps who is signed in when the key store is busy at a start', async () => {
  await (await startApp()).write('lgmessage', 'token')
  // One failure only: the start has to try again to find the token.
  const keyStore = silence(1)
  expect((await startApp()).read('lgmessage')).toBe('token')
  keyStore.mockRestore()
})

it('loses no draft, and none of its photos, when the key store does not answer at a start', async () => {
  const first = await startApp()
  first.setOwner('you')
  await first.write('formDrafts', { old: { photo: '1.jpg' } })
  const keyStore = silence(Infinity)
  const second = await startApp()
  // A file that can't be read for now is not a damaged one: no damage is told, but isWhole says
  // that something is out of reach.
  expect([second.damages, second.isWhole()]).toEqual([[], false])
  second.setOwner('you')
  const add = (name: string) => second.change('formDrafts', old => ({ ...old, [name]: {} }))
  // The promise rejects, yet the change is not dropped: draft a is saved together with b once the
  // key store answers.
  await expect(add('a')).rejects.toThrow('busy')
  keyStore.mockRestore()
  await add('b')
  const third = await startApp()
  third.setOwner('you')
  expect(third.read('formDrafts')).toEqual({ old: { photo: '1.jpg' }, a: {}, b: {} })
})

it('has the own team once, also when the key store did not answer at a start', async () => {
  const [a, b] = [{ id: 'a' }, { id: 'b' }] as never[]
  // Silent during the start only. The key store answers again before the owner is set, so what was
  // saved is first met by the change or write that follows.
  const afterSilence = async () => {
    const keyStore = silence(Infinity)
    const app = await startApp()
    keyStore.mockRestore()
    app.setOwner('us')
    return app
  }
  const first = await startApp()
  first.setOwner('us')
  await first.write('teamPeople', [a!])
  const second = await afterSilence()
  // Changes nothing by itself. A saved list simply added to the one in memory could show person a
  // twice.
  await second.change('teamPeople', all => all)
  expect(second.read('teamPeople')).toEqual([a])
  const third = await afterSilence()
  await third.write('teamPeople', [a!, b!])
  expect(third.read('teamPeople')).toEqual([a, b])
})

it('restores and puts aside what was damaged when the key store answers at last', async () => {
  const { readTextFile, writeTextFile } = await import('@/platform/files')
  const [file, copy] = ['keys/formDrafts%40her.json', 'copies/formDrafts%40her.json']
  const first = await startApp()
  first.setOwner('her')
  await first.write('formDrafts', { old: {} })
  await vi.waitFor(async () => expect(await readTextFile(copy)).toBeTruthy())
  await writeTextFile(file, 'x')
  // The silence hides the damage at the start, so it comes to light only with the change below,
  // which has to restore the old draft from the copy before it adds the fresh one.
  const keyStore = silence(Infinity)
  const second = await startApp()
  keyStore.mockRestore()
  second.setOwner('her')
  await second.change('formDrafts', old => ({ ...old, fresh: {} }))
  expect(second.read('formDrafts')).toEqual({ old: {}, fresh: {} })
  expect(second.read('damagedFiles').at(-1)).toMatchObject({ file: 'formDrafts@her', text: 'x' })
})

it('does not begin without its records when the browser can not read them', async () => {
  const first = await startApp()
  first.setOwner('me')
  await first.write('lineOff_commitPlans_array', [queued('1')])
  // Every database fails here, not just the key store. The start must reject, since an app that
  // ran on would show an empty queue.
  const opening = vi.spyOn(indexedDB, 'open').mockImplementation(() => {
    throw new Error('busy')
  })
  await expect(startApp()).rejects.toThrow('busy')
  opening.mockRestore()
  const second = await startApp()
  second.setOwner('me')
  expect(second.read('lineOff_commitPlans_array')).toHaveLength(1)
})

it('saves the sound records of a file whose copy is damaged too', async () => {
  const { writeTextFile } = await import('@/platform/files')
  await writeTextFile(queueFile, '[null,{"queueId":"3","imageList":[]}]')
  await writeTextFile(copyOf(queueFile), '[{')
  const storage = await startApp()
  storage.setOwner('me')
  // Not restored, because the copy can't be parsed either. Record 3 is still kept from the damaged
  // file, and the change below adds to it.
  expect(storage.damages).toEqual([{ name: 'lineOff_commitPlans_array', isRestored: false }])
  await storage.change('lineOff_commitPlans_array', old => [...old, queued('4')])
  expect(storage.read('lineOff_commitPlans_array').map(entry => entry.queueId)).toEqual(['3', '4'])
})

it('on a full phone, only the records of a person count as lost', async () => {
  // Unlike vi.mock this is not lifted to the top, so it holds only for imports from here on, such
  // as the one in startApp.
  vi.doMock('@/platform/files', async original => ({
    ...(await original<object>()),
    writeTextFile: () => Promise.reject(new Error('full')),
  }))
  const storage = await startApp()
  await storage.write('saveUrl', 'known')
  // This write resolves although the file could not be written, and the value can be read while
  // the app runs. The write of userMenus_storage has to reject.
  expect(storage.read('saveUrl')).toBe('known')
  await expect(storage.write('userMenus_storage', ['bzgk'])).rejects.toThrow('full')
  vi.doUnmock('@/platform/files')
})
