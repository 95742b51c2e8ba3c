import { onBeforeUnmount, shallowReactive, watch } from 'vue'
import { getFileUrl } from '@/common/httpServiceZQ'
import type { MediaItem } from '@/common/media'
import { showFile } from '@/platform/files'

/** What lies on the phone is shown from there, also when it was uploaded meanwhile. */
const nameOf = (item: MediaItem) => item.filePath || item.fileId || ''
const release = (url = '') => url.startsWith('blob:') && URL.revokeObjectURL(url)

/**
 * Addresses that a tile or a player can show, each as soon as it is there, and released when no longer needed. An empty one
 * says that the file is gone.
 */
export function useMediaUrls(
  items: () => MediaItem[],
  show: (filePath: string, isWanted: () => boolean) => Promise<string | undefined> = showFile,
) {
  const urls = shallowReactive<Record<string, string>>({})
  const wanted = new Set<string>()

  async function find({ filePath, fileId }: MediaItem, name: string) {
    const url = (filePath && (await show(filePath, () => wanted.has(name)))) || getFileUrl(fileId) || ''
    // Nobody looks any more, or it was asked for twice.
    if (!wanted.has(name) || urls[name]) release(url)
    else urls[name] = url
  }
  function drop(name: string) {
    wanted.delete(name)
    release(urls[name])
    delete urls[name]
  }
  watch(
    () => items().map(nameOf).join(),
    () => {
      const there = new Map(items().map(item => [nameOf(item), item]))
      for (const name of wanted) if (!there.has(name)) drop(name)
      for (const [name, item] of there) {
        if (wanted.has(name)) continue
        wanted.add(name)
        void find(item, name)
      }
    },
    { immediate: true },
  )
  onBeforeUnmount(() => [...wanted].forEach(drop))
  return (item: MediaItem): string | undefined => urls[nameOf(item)]
}
