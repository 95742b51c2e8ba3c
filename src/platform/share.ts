import { Share } from '@capacitor/share'
import { wasOffered } from './apps'
import { fileUri, readFile } from './files'
import { copy } from './ui'

/** Kept files on the system's share sheet. False where there is none for them. */
export async function shareFiles(filePaths: string[]): Promise<boolean> {
  const uris = await Promise.all(filePaths.map(fileUri))
  if (uris.every(uri => uri !== undefined)) return wasOffered(Share.share({ files: uris }))
  const contents = await Promise.all(filePaths.map(readFile))
  const files = contents.flatMap((content, at) =>
    content ? [new File([content], filePaths[at]!, { type: content.type })] : [],
  )
  return !!navigator.canShare?.({ files }) && wasOffered(navigator.share({ files }))
}

/** The system's share sheet; where there is none the text goes to the clipboard. */
export async function shareText(text: string): Promise<'shared' | 'copied' | 'none'> {
  const { value } = await Share.canShare().catch(() => ({ value: false }))
  if (value && (await wasOffered(Share.share({ text })))) return 'shared'
  return (await copy(text)) ? 'copied' : 'none'
}
