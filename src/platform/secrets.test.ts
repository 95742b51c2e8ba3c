import { expect, it, vi } from 'vitest'

const phone = vi.hoisted(() => ({
  locked: false,
  files: new Map<string, string>(),
  keys: new Map<string, string>(),
}))
vi.mock('@capacitor/core', () => ({
  Capacitor: { isNativePlatform: () => true, getPlatform: () => 'ios' },
}))
vi.mock('@aparajita/capacitor-secure-storage', () => ({
  SecureStorage: {
    getItem: async (name: string) => (phone.locked ? null : (phone.keys.get(name) ?? null)),
    setItem: async (name: string, text: string) => void phone.keys.set(name, text),
  },
}))
vi.mock('./files', () => ({
  readTextFile: async (path: string) => phone.files.get(path),
  writeTextFile: async (path: string, text: string) => void phone.files.set(path, text),
}))

it('waits for a locked iPhone: it neither signs anybody out nor makes another key', async () => {
  const before = await import('./secrets')
  await before.writeSecret('token', 'abc')
  const sealed = await before.seal('a draft')
  expect(await before.readSecret('another')).toBeUndefined()

  vi.resetModules()
  phone.locked = true
  const after = await import('./secrets')
  await expect(after.readSecret('token')).rejects.toThrow('locked')
  await expect(after.seal('more')).rejects.toThrow('locked')
  phone.locked = false
  expect([await after.readSecret('token'), await after.unseal(sealed)]).toEqual(['abc', 'a draft'])
})
