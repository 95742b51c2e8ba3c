import { listTextFiles, readTextFile, removeTextFile, writeTextFile } from '@/platform/files'
import { readSecret, removeSecret, writeSecret } from '@/platform/secrets'
import { keys, type KeyName, type Stored } from './keys'

// Reads answer from memory; writes go through to a file each and settle when the value is safe there.
const folder = 'keys'
const memory = new Map<string, unknown>()
let owner = ''

const secretNames = (Object.keys(keys) as KeyName[]).filter(name => keys[name].owner === 'secret')

const fileOf = (name: KeyName) => (keys[name].owner === 'person' ? `${name}@${owner}` : name)

/** Fills the memory; the app starts after it. */
export async function openStorage(): Promise<void> {
  const load = async (file: string, text: Promise<string | undefined>) => {
    try {
      const kept = await text
      if (kept !== undefined) memory.set(file, JSON.parse(kept))
    } catch {
      // An unreadable value counts as never written.
    }
  }
  const files = (await listTextFiles(folder)).filter(file => file.endsWith('.json'))
  // Some phones keep their key store when the app is deleted: installed anew, it starts with nothing.
  if (!files.length) await Promise.all(secretNames.map(removeSecret))
  await Promise.all([
    ...files.map(file => load(decodeURIComponent(file.slice(0, -5)), readTextFile(`${folder}/${file}`))),
    ...secretNames.map(name => load(name, readSecret(name))),
  ])
}

/** Whose keys are meant from now on. Session calls it. */
export function setOwner(personId: string): void {
  owner = personId
}

export const read = <K extends KeyName>(name: K): Stored<K> => structuredClone(peek(name)) as Stored<K>

/** The stored value itself, for what reads large tables often. Never change it. */
export function peek<K extends KeyName>(name: K): Readonly<Stored<K>> {
  const file = fileOf(name)
  return (memory.has(file) ? memory.get(file) : keys[name].missing) as Readonly<Stored<K>>
}

const writing = new Map<string, Promise<void>>()

/** One write of a key after the other, so that the last value is the one that stays. */
function through(name: KeyName): Promise<void> {
  const file = fileOf(name)
  const whose = keys[name].owner
  const save = async () => {
    const path = `${folder}/${encodeURIComponent(file)}.json`
    const text = memory.has(file) ? JSON.stringify(memory.get(file)) : undefined
    if (text === undefined) await (whose === 'secret' ? removeSecret(file) : removeTextFile(path))
    else await (whose === 'secret' ? writeSecret(file, text) : writeTextFile(path, text))
  }
  const earlier = writing.get(file) ?? Promise.resolve()
  const next = earlier.catch(() => undefined).then(save)
  writing.set(file, next)
  // The phone's own values can be had again: who has a full phone still signs in and works on from memory.
  return whose === 'person' ? next : next.catch(() => undefined)
}

/** Settles when the value is safe: wait for it before saying "saved". Rejects when a person's record could not be kept. */
export function write<K extends KeyName>(name: K, value: Stored<K>): Promise<void> {
  if (value === undefined) return remove(name)
  memory.set(fileOf(name), JSON.parse(JSON.stringify(value)))
  return through(name)
}

export function remove(name: KeyName): Promise<void> {
  memory.delete(fileOf(name))
  return through(name)
}

/** Reads and writes in one step, so that no other change of the same key is lost. */
export const change = <K extends KeyName>(name: K, next: (old: Stored<K>) => Stored<K>): Promise<void> =>
  write(name, next(read(name)))

/** Reads a mailbox and empties it. */
export function take<K extends KeyName>(name: K): Stored<K> {
  const value = read(name)
  void remove(name)
  return value
}

/** Whether any stored value, whoever owns it, holds this text. */
export const isMentioned = (text: string): boolean =>
  [...memory.values()].some(value => JSON.stringify(value)?.includes(text))
