import { compareNow } from '@/common/public/dates'
import type { MediaItem } from '@/common/media'
import { change } from '@/common/storage'

/** The photos that a user keeps on the phone, newest first. */
export const savePhotoToSSP = (items: MediaItem[]): Promise<void> =>
  change('watermarkOffLineArray', old => [...items.toReversed(), ...old])

export const clearSspPhoto = (): Promise<void> =>
  change('watermarkOffLineArray', old => old.filter(item => !item.deadTime || compareNow(item.deadTime) < 0))
