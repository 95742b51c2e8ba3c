import { Share } from '@capacitor/share'
import { copy } from './ui'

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
