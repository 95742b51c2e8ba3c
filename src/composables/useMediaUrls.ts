import { onBeforeUnmount, shallowRef, watch } from 'vue'
import { getFileUrl } from '@/common/httpServiceZQ'
import type { MediaItem } from '@/common/media'
import { showFile } from '@/platform/files'

/** What lies on the phone is shown from there, also when it was uploaded meanwhile. */
const nameOf = (item: MediaItem) => item.filePath || item.fileId || ''
const addressOf = async ({ filePath, fileId }: MediaItem) =>
  (filePath && (await showFile(filePath))) || getFileUrl(fileId)

/** Addresses that a tile or a player can show, released when no longer needed. */
export function useMediaUrls(items: () => MediaItem[]) {
  const urls = shallowRef<Record<string, string>>({})
  let gone = false
  const release = (url: string) => url.startsWith('blob:') && URL.revokeObjectURL(url)
  const releaseBut = (list: Record<string, string>, kept: Record<string, string>) => {
    for (const [name, url] of Object.entries(list)) if (kept[name] !== url) release(url)
  }
  watch(
    () => items().map(nameOf).join(),
    async names => {
      const known = urls.value
      const entries = await Promise.all(
        items().map(async item => {
          const name = nameOf(item)
          return [name, known[name] ?? (await addressOf(item)) ?? ''] as const
        }),
      )
      const found = Object.fromEntries(entries)
      // Overtaken by a later list, or nobody looks any more.
      if (gone || items().map(nameOf).join() !== names) return releaseBut(found, urls.value)
      const former = urls.value
      urls.value = found
      releaseBut(former, found)
    },
    { immediate: true },
  )
  onBeforeUnmount(() => {
    gone = true
    Object.values(urls.value).forEach(release)
  })
  return (item: MediaItem): string => urls.value[nameOf(item)] ?? ''
}
