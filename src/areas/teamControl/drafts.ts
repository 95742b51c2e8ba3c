import type { MediaItem } from '@/common/media'
import type { StageIndex } from '@/common/stages'
import { change, read } from '@/common/storage'

const keyOf = (planId: string, index: StageIndex) => `${planId}-${index}`

/** Photos of a stage that were not submitted yet. They outlive the app. */
export const draftsOf = (planId: string, index: StageIndex): MediaItem[] =>
  read('stageDrafts')[keyOf(planId, index)] ?? []

export const keepDrafts = (planId: string, index: StageIndex, items: MediaItem[]): Promise<void> =>
  change('stageDrafts', old => {
    const { [keyOf(planId, index)]: _, ...others } = old
    return items.length ? { ...others, [keyOf(planId, index)]: items } : others
  })

/** Those that the others don't have: a photo is known by its file, here or on the server. */
export function notAmong(others: MediaItem[], items: MediaItem[]): MediaItem[] {
  const known = new Set(others.flatMap(item => [item.fileId, item.filePath]))
  known.delete(undefined)
  return items.filter(item => !known.has(item.fileId) && !known.has(item.filePath))
}
