import 'fake-indexeddb/auto'
import { beforeEach, expect, it, vi } from 'vitest'

// A fresh copy of the module is an app that was killed and started again.
const startApp = async () => {
  vi.resetModules()
  const storage = await import('.')
  await storage.openStorage()
  return storage
}

beforeEach(() => vi.stubGlobal('window', globalThis))

it('has everything that was awaited after the app was killed, the last value of each key', async () => {
  const first = await startApp()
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
  await second.remove('saveUrl')
  expect((await startApp()).read('lgmessage')).toBe('')
})

it('does not change with the object that was written or read', async () => {
  const storage = await startApp()
  const list = ['a'] as unknown as string
  await storage.write('saveUrl', list)
  ;(list as unknown as string[]).push('b')
  ;(storage.read('saveUrl') as unknown as string[]).push('c')
  expect(storage.read('saveUrl')).toEqual(['a'])
})

it('on a full phone, only the records of a person count as lost', async () => {
  vi.doMock('@/platform/files', async original => ({
    ...(await original<object>()),
    writeTextFile: () => Promise.reject(new Error('full')),
  }))
  const storage = await startApp()
  await storage.write('saveUrl', 'known')
  expect(storage.read('saveUrl')).toBe('known')
  await expect(storage.write('userMenus_storage', ['bzgk'])).rejects.toThrow('full')
  vi.doUnmock('@/platform/files')
})
