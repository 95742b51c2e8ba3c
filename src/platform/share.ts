import { Share } from '@capacitor/share'
import { fileUri, readFile } from './files'
import { copy } from './ui'

/** Kept files on the system's share sheet. False where there is none for files. */
export async function shareFiles(filePaths: string[]): Promise<boolean> {
  const uris = await Promise.all(filePaths.map(fileUri))
  if (uris.every(uri => uri !== undefined))
    return (await Share.share({ files: uris }).catch(() => undefined), true)
  const contents = await Promise.all(filePaths.map(readFile))
  const files = contents.flatMap((content, at) =>
    content ? [new File([content], filePaths[at]!, { type: content.type })] : [],
  )
  if (!navigator.canShare?.({ files })) return false
  await navigator.share({ files }).catch(() => undefined)
  return true
}

/** The system's share sheet; where there is none the text goes to the clipboard. */
export async function shareText(text: string): Promise<'shared' | 'copied' | 'none'> {
  const { value } = await Share.canShare().catch(() => ({ value: false }))
  if (value) {
    const shared = await Share.share({ text }).then(
      () => true,
      () => false,
    )
    return shared ? 'shared' : 'none'
  }
  return (await copy(text)) ? 'copied' : 'none'
}
