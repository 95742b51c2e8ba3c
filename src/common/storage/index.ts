import { listTextFiles, readTextFile, readTextFiles, removeTextFile, writeTextFile } from '@/platform/files'
import { readSecret, removeSecret, seal, unseal, writeSecret } from '@/platform/secrets'
import { now } from '@/platform/clock'
import { pause } from '@/platform/patience'
import { keys, type KeyName, type Stored } from './keys'
import { keyOf, opened } from './opened'

export type { KeyName, Stored } from './keys'

// Reads answer from memory; writes go through to a file each and settle when the value is safe there.
const folder = 'keys'
/** Records of a person are written twice: a damaged file loses nothing. */
const copies = 'copies'
const memory = new Map<string, unknown>()
let owner = ''

const secretNames = (Object.keys(keys) as KeyName[]).filter(name => keys[name].owner === 'secret')

const fileOf = (name: KeyName) => (keys[name].owner === 'person' ? `${name}@${owner}` : name)
const nameOf = (file: string) => file.split('@')[0] as KeyName

const nameIn = (file: string) => `${encodeURIComponent(file)}.json`
const pathIn = (place: string, file: string) => `${place}/${nameIn(file)}`

const isSealed = (file: string) => !!keyOf(nameOf(file))?.isSealed

const openText = async (file: string, text: string | undefined): Promise<string | undefined> =>
  (text && isSealed(file) && (await unseal(text))) || text
const readFile = async (place: string, file: string): Promise<string | undefined> =>
  openText(file, await readTextFile(pathIn(place, file)))
const writeFile = async (place: string, file: string, text: string): Promise<void> =>
  writeTextFile(pathIn(place, file), isSealed(file) ? await seal(text) : text)

/** On a full phone its copy makes room: enough for all that gets shorter, and for most of what is added. */
async function writeRecord(file: string, text: string): Promise<void> {
  const path = pathIn(folder, file)
  const content = isSealed(file) ? await seal(text) : text
  await writeTextFile(path, content).catch(async () => {
    await removeTextFile(pathIn(copies, file))
    await writeTextFile(path, content)
  })
}

/** Sealed files that can't be read as long as the phone's key store does not answer. */
const locked = new Set<string>()

const isOfPerson = (file: string) => keyOf(nameOf(file))?.owner === 'person'

/** What was read of a file comes into the memory below what has been written since. */
function layBelow(file: string, value: unknown): void {
  const since = memory.get(file)
  if (value && since)
    memory.set(file, Array.isArray(value) ? value.concat(since) : Object.assign(value, since))
  else if (value !== undefined) memory.set(file, value)
}

/** Reads one of them after all. */
async function unlock(file: string): Promise<void> {
  const text = await readFile(folder, file)
  const { value, isWhole } = opened(nameOf(file), text)
  if (isWhole || !isOfPerson(file)) layBelow(file, value)
  else await repair(file, text)
  locked.delete(file)
}

const filesOf = (names: Iterable<string>): string[] =>
  [...names].filter(name => name.endsWith('.json')).map(name => decodeURIComponent(name.slice(0, -5)))

/** A person's record that lay damaged on the phone. */
export interface Damage {
  name: KeyName
  /** Its copy was sound. */
  isRestored: boolean
}

/** Puts the damaged file aside, and the best that is left of it in its place. */
async function repair(file: string, text = ''): Promise<Damage> {
  const name = nameOf(file)
  const copy = opened(name, await readFile(copies, file))
  const value = copy.isWhole ? copy.value : (opened(name, text).value ?? copy.value)
  await change('damagedFiles', old => [...old, { file, text, time: now(), heardBefore: peek('serverDay') }])
  layBelow(file, value)
  for (const place of [folder, copies])
    await (
      value === undefined
        ? removeTextFile(pathIn(place, file))
        : writeFile(place, file, JSON.stringify(value))
    ).catch(() => undefined)
  return { name, isRestored: copy.isWhole }
}

/**
 * Fills the memory; the app starts after it. Tells what was damaged. Rejects when nothing can be read now: an app that
 * began without its records would write over them.
 */
export async function openStorage(): Promise<Damage[]> {
  const [texts, copied, secrets] = await Promise.all([
    readTextFiles(folder),
    listTextFiles(copies),
    Promise.all(secretNames.map(readSecret)),
  ])
  // Some phones keep their key store when the app is deleted: installed anew, it starts with nothing.
  const isNew = !texts.size
  if (isNew) await Promise.all(secretNames.map(removeSecret))
  const damaged = new Map<string, string | undefined>()
  const load = async (file: string, reading: Promise<string | undefined>) => {
    const text = await reading.catch(() => void locked.add(file))
    if (locked.has(file)) return
    const { value, isWhole } = opened(nameOf(file), text)
    if (isWhole) memory.set(file, value)
    // The phone's own values can be had again.
    else if (isOfPerson(file)) damaged.set(file, text)
  }
  const all = new Set(filesOf([...texts.keys(), ...copied]))
  await Promise.all([...all].map(file => load(file, openText(file, texts.get(nameIn(file))))))
  if (!isNew) await Promise.all(secretNames.map((name, at) => load(name, Promise.resolve(secrets[at]))))
  if (locked.size) {
    await pause(500)
    const again = [...locked]
    locked.clear()
    await Promise.all(again.map(file => load(file, readFile(folder, file))))
  }
  const found: Damage[] = []
  for (const [file, text] of damaged) found.push(await repair(file, text))
  return found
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
  const isRecord = whose === 'person'
  let text: string | undefined
  const save = async () => {
    if (locked.has(file)) await unlock(file)
    text = memory.has(file) ? JSON.stringify(memory.get(file)) : undefined
    if (text === undefined) {
      if (isRecord) await removeTextFile(pathIn(copies, file))
      await (whose === 'secret' ? removeSecret(file) : removeTextFile(pathIn(folder, file)))
    } else if (whose === 'secret') await writeSecret(file, text)
    else if (isRecord) await writeRecord(file, text)
    else await writeFile(folder, file, text)
  }
  const keepCopy = async () => {
    if (isRecord && text !== undefined) await writeFile(copies, file, text)
  }
  const next = (writing.get(file) ?? Promise.resolve()).then(save)
  writing.set(
    file,
    next.then(keepCopy).catch(() => undefined),
  )
  // The phone's own values can be had again: who has a full phone still signs in and works on from memory.
  return isRecord ? next : next.catch(() => undefined)
}

/** Settles when all that was written until now is safe, or could not be kept. */
export const allWritten = async (): Promise<void> => void (await Promise.all(writing.values()))

function put<K extends KeyName>(name: K, value: Stored<K> | undefined): Promise<void> {
  const file = fileOf(name)
  const text = JSON.stringify(value) as string | undefined
  // Most of what the servers tell at a start is on the phone already.
  if (keys[name].owner === 'phone' && text === JSON.stringify(memory.get(file)))
    return writing.get(file) ?? Promise.resolve()
  if (text === undefined) memory.delete(file)
  else memory.set(file, JSON.parse(text))
  return through(name)
}

/** Settles when the value is safe: wait for it before saying "saved". Rejects when a person's record could not be kept. */
export function write<K extends KeyName>(name: K, value: Stored<K>): Promise<void> {
  // It takes the place of what could not be read.
  locked.delete(fileOf(name))
  return put(name, value)
}

export const remove = (name: KeyName): Promise<void> => put(name, undefined)

/** Reads and writes in one step, so that no other change of the same key is lost. */
export const change = <K extends KeyName>(name: K, next: (old: Stored<K>) => Stored<K>): Promise<void> =>
  put(name, next(read(name)))

/** Reads a mailbox and empties it. */
export function take<K extends KeyName>(name: K): Stored<K> {
  const value = read(name)
  void remove(name)
  return value
}

/** Nothing that was stored is out of reach. Else nobody knows which photos are needed. */
export const isWhole = (): boolean => !locked.size && !peek('damagedFiles').length

/** Every word of the stored values, whoever owns them, but for those of these keys: names of files are among them. */
export function wordsOfAll(...without: KeyName[]): Set<string> {
  const values = [...memory].filter(([file]) => !without.includes(nameOf(file)))
  return new Set(JSON.stringify(values).match(/[\w.-]+/g))
}
