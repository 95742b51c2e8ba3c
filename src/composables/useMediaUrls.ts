import { onBeforeUnmount, shallowRef, watch } from 'vue'
import { getFileUrl } from '@/common/httpServiceZQ'
import type { MediaItem } from '@/common/media'
import { showFile } from '@/platform/files'

const nameOf = (item: MediaItem) => item.fileId || item.filePath || ''

/** Addresses that a tile or a player can show, released when no longer needed. */
export function useMediaUrls(items: () => MediaItem[]) {
  const urls = shallowRef<Record<string, string>>({})
  const release = (url: string) => url.startsWith('blob:') && URL.revokeObjectURL(url)
  watch(
    () => items().map(nameOf).join(),
    async () => {
      const known = urls.value
      const wanted = items()
      const entries = await Promise.all(
        wanted.map(async item => {
          const url =
            known[nameOf(item)] ??
            (item.fileId ? getFileUrl(item.fileId) : await showFile(item.filePath ?? ''))
          return [nameOf(item), url ?? ''] as const
        }),
      )
      // Overtaken by a later list.
      if (items().map(nameOf).join() !== wanted.map(nameOf).join()) return
      urls.value = Object.fromEntries(entries)
      for (const [name, url] of Object.entries(known)) if (!(name in urls.value)) release(url)
    },
    { immediate: true },
  )
  onBeforeUnmount(() => Object.values(urls.value).forEach(release))
  return (item: MediaItem): string => urls.value[nameOf(item)] ?? ''
}
