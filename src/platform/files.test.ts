import { expect, it, vi } from 'vitest'

const disk = new Map<string, string>()
let killed = false
let full = false

interface Place {
  path: string
}
const failure = (code: string) => Promise.reject(Object.assign(new Error('failed'), { code }))
const found = (path: string) => disk.get(path.replace('./', '')) ?? failure('OS-PLUG-FILE-0008')
vi.mock('@capacitor/core', () => ({
  Capacitor: { isNativePlatform: () => true, getPlatform: () => 'android' },
}))
vi.mock('@capacitor/filesystem', () => ({
  Directory: {},
  Encoding: { UTF8: 'utf8' },
  Filesystem: {
    writeFile: async ({ path, data }: Place & { data: string }) => {
      disk.set(path, full ? data.slice(0, 1) : data)
      if (full) throw new Error('full')
    },
    readFile: async ({ path, encoding }: Place & { encoding?: string }) => {
      if (path.endsWith('busy.json')) return failure('OS-PLUG-FILE-0013')
      if (path !== 'damaged.json') return { data: await found(path) }
      return encoding ? failure('OS-PLUG-FILE-0013') : { data: btoa('{"a"\xff') }
    },
    mkdir: () => failure('OS-PLUG-FILE-0010'),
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

const { listTextFiles, readTextFile, readTextFiles, removeTextFile, writeTextFile } = await import('./files')

it('has the new text when a phone is killed while it replaces the old one', async () => {
  await writeTextFile('a.json', 'old')
  killed = true
  await expect(writeTextFile('a.json', 'new')).rejects.toThrow('killed')
  expect(await listTextFiles('')).toEqual(['a.json'])
  killed = false
  expect(await readTextFile('a.json')).toBe('new')
  await removeTextFile('a.json')
  expect(await readTextFile('a.json')).toBeUndefined()
})

it('leaves nothing of what a full phone has no room for', async () => {
  await writeTextFile('a.json', 'old')
  full = true
  await expect(writeTextFile('a.json', 'new')).rejects.toThrow('full')
  full = false
  expect([...disk]).toEqual([['a.json', 'old']])
  await removeTextFile('a.json')
})

it('tells a file that is not there from one that can not be read now, and opens what is left of a damaged one', async () => {
  expect(await readTextFile('missing.json')).toBeUndefined()
  await expect(readTextFile('busy.json')).rejects.toThrow('failed')
  expect(await readTextFile('damaged.json')).toBe('{"a"\ufffd')
})

it('does without a file that alone can not be read, but not without all', async () => {
  await writeTextFile('busy.json', 'x')
  await expect(readTextFiles('.')).rejects.toThrow('failed')
  await writeTextFile('b.json', 'here')
  expect([...(await readTextFiles('.'))]).toEqual([
    ['busy.json', undefined],
    ['b.json', 'here'],
  ])
})
