import { Capacitor } from '@capacitor/core'
import { Directory, Encoding, Filesystem } from '@capacitor/filesystem'
import * as browser from './browserFiles'
import { now } from './clock'
import { fromBase64, toBase64Text } from './encoding'
import { pause } from './patience'

// Everything lies in the app's own data folder: phones clear a web view's storage and caches when space is short. On an
// iPhone it is the one that no backup takes to another phone, which could open nothing that is sealed.
const directory = Capacitor.getPlatform() === 'ios' ? Directory.LibraryNoCloud : Directory.Data
const phone = Capacitor.isNativePlatform()

/** The new file is written beside the old one and then takes its place, which phones do in two steps. */
const fresh = (path: string) => `${path}.new`

/** Settles when the text is safe. */
export async function writeTextFile(path: string, text: string): Promise<void> {
  if (!phone) return browser.putFile(path, text)
  const place = { path: fresh(path), directory, recursive: true }
  const writing = Filesystem.writeFile({ ...place, data: text, encoding: Encoding.UTF8 })
  await writing.catch(async error => {
    // Half of it would only take room. After this step it may be all that is left.
    await removeAnyFile(fresh(path))
    throw error
  })
  await Filesystem.rename({ from: fresh(path), to: path, directory, toDirectory: directory })
}

/** Nothing when there is no such file. Any other trouble rejects: that isn't the same as nothing. */
async function textOf(path: string): Promise<string | undefined> {
  if (!phone) return (await browser.contentOf(path)) as string | undefined
  const place = { path, directory }
  try {
    return (await Filesystem.readFile({ ...place, encoding: Encoding.UTF8 })).data as string
  } catch (error) {
    if ((error as { code?: string }).code === 'OS-PLUG-FILE-0008') return undefined
    // An iPhone refuses a damaged text, but not its bytes.
    const { data } = await Filesystem.readFile(place)
    return new TextDecoder().decode(fromBase64(data as string))
  }
}

/** Also one whose old file was gone already when the app was killed. */
export const readTextFile = async (path: string): Promise<string | undefined> =>
  (await textOf(path)) ?? (phone ? textOf(fresh(path)) : undefined)

async function removeAnyFile(path: string): Promise<void> {
  const removing = phone ? Filesystem.deleteFile({ path, directory }) : browser.dropFile(path)
  await removing.catch(() => undefined)
}

export async function removeTextFile(path: string): Promise<void> {
  if (phone) await removeAnyFile(fresh(path))
  await removeAnyFile(path)
}

/** Rejects when they can't be told: that isn't the same as none. */
async function namesIn(folder: string): Promise<string[]> {
  if (!phone) return browser.namesIn(folder)
  const place = { path: folder, directory }
  // There is none before its first file, and one that is there is not made again.
  await Filesystem.mkdir({ ...place, recursive: true }).catch(() => undefined)
  const { files } = await Filesystem.readdir(place)
  const names = files.filter(file => file.type === 'file').map(file => file.name.replace(/\.new$/, ''))
  return [...new Set(names)]
}
export const listTextFiles = namesIn

/**
 * All texts of a folder by name. Rejects when none can be read now. One that stays out of reach while others don't is
 * damaged for good: there is no text of it.
 */
export async function readTextFiles(folder: string): Promise<Map<string, string | undefined>> {
  if (!phone) return browser.textsIn(folder)
  const names = await namesIn(folder)
  const failures: unknown[] = []
  const read = async (name: string) => {
    const text = () => readTextFile(`${folder}/${name}`)
    const found = text().catch(() => pause(1000).then(text))
    return [name, await found.catch((error: unknown) => void failures.push(error))] as const
  }
  const texts = new Map(await Promise.all(names.map(read)))
  if (failures.length && failures.length === names.length) throw failures[0]
  return texts
}

const mediaFolder = 'media'
const inLatin = (name: string) => name.replace(/[^\w.-]/g, '_')
const mediaPath = (filePath: string) => `${mediaFolder}/${inLatin(filePath)}`

/** As plug-ins take it that want no address. */
const pathOf = (uri: string) => decodeURIComponent(uri.replace(/^file:\/\//, ''))

/** Where on the phone kept files lie, for plug-ins that save there themselves. */
export async function mediaFolderPath(): Promise<string> {
  const { uri } = await Filesystem.getUri({ path: mediaFolder, directory })
  return pathOf(uri)
}

const kinds: Record<string, string> = {
  jpg: 'image/jpeg',
  jpeg: 'image/jpeg',
  png: 'image/png',
  webp: 'image/webp',
  mp4: 'video/mp4',
  webm: 'video/webm',
  mp3: 'audio/mpeg',
  m4a: 'audio/mp4',
  weba: 'audio/webm',
  ogg: 'audio/ogg',
  pdf: 'application/pdf',
  doc: 'application/msword',
  docx: 'application/vnd.openxmlformats-officedocument.wordprocessingml.document',
  xls: 'application/vnd.ms-excel',
  xlsx: 'application/vnd.openxmlformats-officedocument.spreadsheetml.sheet',
}
const kindOf = (filePath: string) =>
  kinds[filePath.split('.').pop()?.toLowerCase() ?? ''] ?? 'application/octet-stream'

let lastName = 0

/**
 * Keeps a file for good and gives its name inside the app's lasting folder, which has the mark in it. Rejects when there is
 * no room.
 */
export async function saveFile(
  content: Blob,
  extension: string,
  mark = Math.random().toString(36).slice(2, 8),
): Promise<string> {
  lastName = Math.max(lastName + 1, now())
  const filePath = `${lastName}-${mark}.${extension.replace(/^\./, '')}`
  const path = mediaPath(filePath)
  if (phone)
    await Filesystem.writeFile({ path, directory, data: await toBase64Text(content), recursive: true })
  else await browser.putFile(path, content)
  return filePath
}

async function contentOf(filePath: string): Promise<unknown> {
  const uri = await fileUri(filePath)
  if (!uri) return browser.contentOf(mediaPath(filePath))
  const answer = await fetch(Capacitor.convertFileSrc(uri))
  // An iPhone gives films and sounds without any status or kind.
  return answer.ok || !answer.status ? answer.blob() : undefined
}

export async function readFile(filePath: string): Promise<Blob | undefined> {
  const content = await contentOf(filePath).catch(() => undefined)
  // By its kind a server knows a recording from a photo.
  return content instanceof Blob ? new Blob([content], { type: content.type || kindOf(filePath) }) : undefined
}

/** The names of all kept files. */
export const listFiles = (): Promise<string[]> => namesIn(mediaFolder)

export const removeFile = (filePath: string): Promise<void> => removeAnyFile(mediaPath(filePath))

/** Where other apps of a phone find a kept file; nothing in a browser. */
export async function fileUri(filePath: string): Promise<string | undefined> {
  if (!phone) return undefined
  const { uri } = await Filesystem.getUri({ path: mediaPath(filePath), directory })
  return uri
}

/** An address for img, video and audio. In a browser it holds memory until `URL.revokeObjectURL`. */
export async function showFile(filePath: string): Promise<string | undefined> {
  const uri = await fileUri(filePath)
  if (uri) return Capacitor.convertFileSrc(uri)
  const content = await readFile(filePath)
  return content && URL.createObjectURL(content)
}

const pictures = ['image/jpeg', 'image/png', 'image/webp']

/**
 * What a document is that the app shows by itself, where no viewer of a phone does. A file says of itself of what kind
 * it is: shown as one of these, nothing in it can run with the rights of the app.
 */
export function shownAs(content: Blob, name: string): 'picture' | 'pdf' | undefined {
  if (phone) return undefined
  const told = content.type.split(';')[0]!.trim()
  const kind = !told || told === kindOf('') ? kindOf(name) : told
  return kind === kinds.pdf ? 'pdf' : pictures.includes(kind) ? 'picture' : undefined
}

/** What could run is never opened by the browser: it would have the rights of the app. */
function saveInBrowser(content: Blob, fileName: string): void {
  const address = URL.createObjectURL(new Blob([content], { type: kindOf('') }))
  Object.assign(document.createElement('a'), { href: address, download: fileName }).click()
  setTimeout(() => URL.revokeObjectURL(address), 60_000)
}

const opened = 'opened'
/** Those of earlier runs of the app: nobody looks at them any more. */
const dropOpened = () =>
  Filesystem.rmdir({ path: opened, directory: Directory.Cache, recursive: true }).catch(() => undefined)
let dropping: Promise<void> | undefined

/** An app of the phone shows it; where none can, the user chooses one that keeps it. */
async function openOnPhone(content: Blob, fileName: string): Promise<boolean> {
  // Android knows a file's kind only by a name in Latin letters.
  const latin = inLatin(fileName).replace(/^_+(?=\.)/, 'document')
  const name = Capacitor.getPlatform() === 'android' ? latin : fileName
  // The web view has it under the app's own address, and with the app's rights: no page that it shows may guess where.
  const place = { path: `${opened}/${crypto.randomUUID()}/${name}`, directory: Directory.Cache }
  try {
    await (dropping ??= dropOpened())
    await Filesystem.writeFile({ ...place, data: await toBase64Text(content), recursive: true })
    const { uri } = await Filesystem.getUri(place)
    const { FileViewer } = await import('@capacitor/file-viewer')
    const shown = await FileViewer.openDocumentFromLocalPath({ path: pathOf(uri) }).then(
      () => true,
      () => false,
    )
    if (shown) return true
    const [{ Share }, { wasOffered }] = await Promise.all([import('@capacitor/share'), import('./apps')])
    return await wasOffered(Share.share({ title: fileName, files: [uri] }))
  } catch {
    return false
  }
}

/** A phone shows a file, or hands it on; a browser saves it. A name without an ending gets that of its kind. */
export async function openContent(content: Blob, name: string): Promise<boolean> {
  const extension = Object.keys(kinds).find(each => content.type.startsWith(kinds[each]!)) ?? 'pdf'
  const fileName = (/\.\w+$/.test(name) ? name : `${name}.${extension}`).replace(/[\\/:*?"<>|]/g, '_')
  if (phone) return openOnPhone(content, fileName)
  saveInBrowser(content, fileName)
  return true
}
