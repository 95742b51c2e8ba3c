import { Capacitor } from '@capacitor/core'
import { Directory, Encoding, Filesystem } from '@capacitor/filesystem'
import * as browser from './browserFiles'
import { now } from './clock'
import { toBase64Text } from './encoding'

// Everything lies in the app's own data folder: phones clear a web view's storage and caches when space is short.
const directory = Directory.Data
const phone = Capacitor.isNativePlatform()

/** The new file is written beside the old one and then takes its place, which phones do in two steps. */
const fresh = (path: string) => `${path}.new`

/** Settles when the text is safe. */
export async function writeTextFile(path: string, text: string): Promise<void> {
  if (!phone) return browser.putFile(path, text)
  const place = { path: fresh(path), directory, recursive: true }
  await Filesystem.writeFile({ ...place, data: text, encoding: Encoding.UTF8 })
  await Filesystem.rename({ from: fresh(path), to: path, directory, toDirectory: directory })
}

async function textOf(path: string): Promise<string | undefined> {
  try {
    const place = { path, directory, encoding: Encoding.UTF8 }
    const content = phone ? (await Filesystem.readFile(place)).data : await browser.contentOf(path)
    return content as string | undefined
  } catch {
    return undefined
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

/** A phone has no folder before its first file. A browser that can't answer rejects: that isn't the same as nothing. */
async function namesIn(folder: string): Promise<string[]> {
  if (!phone) return browser.namesIn(folder)
  try {
    const { files } = await Filesystem.readdir({ path: folder, directory })
    const names = files.filter(file => file.type === 'file').map(file => file.name.replace(/\.new$/, ''))
    return [...new Set(names)]
  } catch {
    return []
  }
}
export const listTextFiles = namesIn

/** All texts of a folder by name. One that can't be read has none. */
export async function readTextFiles(folder: string): Promise<Map<string, string | undefined>> {
  if (!phone) return browser.textsIn(folder)
  const read = async (name: string) => [name, await readTextFile(`${folder}/${name}`)] as const
  return new Map(await Promise.all((await namesIn(folder)).map(read)))
}

const mediaFolder = 'media'
const mediaPath = (filePath: string) => `${mediaFolder}/${filePath.replace(/[^\w.-]/g, '_')}`

/** Where on the phone kept files lie, for plug-ins that save there themselves. */
export async function mediaFolderPath(): Promise<string> {
  const { uri } = await Filesystem.getUri({ path: mediaFolder, directory })
  return decodeURIComponent(uri.replace(/^file:\/\//, ''))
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

/** Keeps a file for good and gives its name inside the app's lasting folder. Rejects when there is no room. */
export async function saveFile(content: Blob, extension: string): Promise<string> {
  lastName = Math.max(lastName + 1, now())
  const filePath = `${lastName}-${Math.random().toString(36).slice(2, 8)}.${extension.replace(/^\./, '')}`
  const path = mediaPath(filePath)
  if (phone)
    await Filesystem.writeFile({ path, directory, data: await toBase64Text(content), recursive: true })
  else await browser.putFile(path, content)
  return filePath
}

export async function readFile(filePath: string): Promise<Blob | undefined> {
  try {
    const uri = await fileUri(filePath)
    if (uri) {
      const answer = await fetch(Capacitor.convertFileSrc(uri))
      return answer.ok ? await answer.blob() : undefined
    }
    const content = await browser.contentOf(mediaPath(filePath))
    return content instanceof Blob
      ? new Blob([content], { type: content.type || kindOf(filePath) })
      : undefined
  } catch {
    return undefined
  }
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

/** What a tab shows without running it. */
const shownKinds = ['image/jpeg', 'image/png', 'image/webp', 'application/pdf']

/**
 * A tab has the rights of the app, and a file says itself of what kind it is: so it is shown as exactly one of a few
 * kinds, or saved.
 */
function openInBrowser(content: Blob, fileName: string): void {
  const kind = shownKinds.find(each => each === content.type.split(';')[0]!.trim()) ?? kindOf(fileName)
  const isShown = shownKinds.includes(kind)
  const address = URL.createObjectURL(new Blob([content], { type: isShown ? kind : kindOf('') }))
  if (isShown) window.open(address, '_blank', 'noopener')
  else Object.assign(document.createElement('a'), { href: address, download: fileName }).click()
  setTimeout(() => URL.revokeObjectURL(address), 60_000)
}

/**
 * Hands a file to an app of the phone that shows or keeps it; a browser opens a tab, or saves what it can't show. A name
 * without an ending gets that of its kind.
 */
export async function openContent(content: Blob, name: string): Promise<boolean> {
  const extension = Object.keys(kinds).find(each => content.type.startsWith(kinds[each]!)) ?? 'pdf'
  const fileName = (/\.\w+$/.test(name) ? name : `${name}.${extension}`).replace(/[\\/:*?"<>|]/g, '_')
  if (!phone) {
    openInBrowser(content, fileName)
    return true
  }
  const place = { path: fileName, directory: Directory.Cache }
  try {
    await Filesystem.writeFile({ ...place, data: await toBase64Text(content) })
    const { uri } = await Filesystem.getUri(place)
    const { Share } = await import('@capacitor/share')
    await Share.share({ title: name, files: [uri] })
    return true
  } catch (error) {
    // Who leaves the list of apps again has seen it open.
    return (error as Error).message === 'Share canceled'
  }
}
