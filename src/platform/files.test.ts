import { expect, it, vi } from 'vitest'

const disk = new Map<string, string>()
let killed = false

interface Place {
  path: string
}
const found = (path: string) => disk.get(path) ?? Promise.reject(new Error('no such file'))
vi.mock('@capacitor/core', () => ({ Capacitor: { isNativePlatform: () => true } }))
vi.mock('@capacitor/filesystem', () => ({
  Directory: {},
  Encoding: {},
  Filesystem: {
    writeFile: async ({ path, data }: Place & { data: string }) => void disk.set(path, data),
    readFile: async ({ path }: Place) => ({ data: await found(path) }),
    deleteFile: async ({ path }: Place) => void disk.delete(path),
    readdir: async () => ({ files: [...disk.keys()].map(name => ({ name, type: 'file' })) }),
    rename: async ({ from, to }: { from: string; to: string }) => {
      disk.delete(to)
      if (killed) throw new Error('killed')
      disk.set(to, await found(from))
      disk.delete(from)
    },
  },
}))

const { listTextFiles, readTextFile, removeTextFile, writeTextFile } = await import('./files')

it('has the new text when a phone is killed while it replaces the old one', async () => {
  await writeTextFile('a.json', 'old')
  killed = true
  await expect(writeTextFile('a.json', 'new')).rejects.toThrow('killed')
  expect(await listTextFiles('')).toEqual(['a.json'])
  expect(await readTextFile('a.json')).toBe('new')
  await removeTextFile('a.json')
  expect(await readTextFile('a.json')).toBeUndefined()
})
