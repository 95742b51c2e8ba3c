import { answerOf, completed, openDatabase } from './database'

// The files of a browser, in a database that reads a whole folder at once.

type Content = string | Blob

interface Entry {
  path: string
  folder: string
  content: Content
}

const store = 'FileStorage'
const root = '/DATA/'

let database: Promise<IDBDatabase> | undefined

async function open(): Promise<IDBDatabase> {
  const opened = await openDatabase('Disc', made =>
    made.createObjectStore(store, { keyPath: 'path' }).createIndex('by_folder', 'folder'),
  )
  // The browser may end it, as when the user clears the site's data.
  opened.onclose = () => (database = undefined)
  return opened
}

async function step(mode: IDBTransactionMode): Promise<IDBTransaction> {
  database ??= open()
  try {
    return (await database).transaction(store, mode)
  } catch (error) {
    database = undefined
    throw error
  }
}
const reading = async () => (await step('readonly')).objectStore(store)

const nameOf = (path: string) => path.slice(path.lastIndexOf('/') + 1)

export async function contentOf(path: string): Promise<Content | undefined> {
  const entry = await answerOf<Entry | undefined>((await reading()).get(root + path))
  return entry?.content
}

/** All files of a folder that holds texts, by name. */
export async function textsIn(folder: string): Promise<Map<string, string>> {
  const index = (await reading()).index('by_folder')
  const entries = await answerOf<Entry[]>(index.getAll(root + folder))
  return new Map(entries.map(({ path, content }) => [nameOf(path), content as string]))
}

export async function namesIn(folder: string): Promise<string[]> {
  const index = (await reading()).index('by_folder')
  return (await answerOf(index.getAllKeys(root + folder))).map(path => nameOf(path as string))
}

/** Settles when the file is safe. */
export async function putFile(path: string, content: Content): Promise<void> {
  const writing = await step('readwrite')
  const whole = root + path
  const entry: Entry = { path: whole, folder: whole.slice(0, whole.lastIndexOf('/')), content }
  writing.objectStore(store).put(entry)
  await completed(writing)
}

export async function dropFile(path: string): Promise<void> {
  const writing = await step('readwrite')
  writing.objectStore(store).delete(root + path)
  await completed(writing)
}
