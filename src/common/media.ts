import type { CodeLike } from './code'
import type { Kept } from './serverDay'

export const mediaTypes = { photo: 0, video: 1, recording: 2, albumPhoto: 3, document: 4 } as const
export type MediaType = (typeof mediaTypes)[keyof typeof mediaTypes]

/**
 * A photo, video, recording or document. Without `fileId` it is new and lies on this phone only. The start of the app
 * deletes files that no stored value names: what a form holds belongs into its draft.
 */
export interface MediaItem extends Kept {
  type: MediaType
  /** Name inside the app's lasting folder. */
  filePath?: string
  /** Id on the file service. */
  fileId?: string
  /** What a stored file is called, with its ending. */
  name?: string
  /** Of a stored file, as in "pdf". */
  extension?: string
  time?: string
  personName?: string
  personId?: string
  address?: string
  imgId?: string
  duration?: string
  /** Set on pictures that were taken from a live video. */
  InspectionSource?: string
  /** Photo group of a team-control stage. */
  picture_group?: CodeLike
  /** Upload kind, for a batch. */
  uploadType?: string
  unEdit?: boolean
}

export const isVisual = (item: MediaItem): boolean =>
  item.type === mediaTypes.photo || item.type === mediaTypes.albumPhoto
