import type { QueuedInspection } from '@/areas/inspections/inspectionQueue'
import type { QueuedSupervisionRecord } from '@/areas/supervisions/supervisionQueue'
import type { QueuedStageCommit } from '@/areas/teamControl/stageQueue'
import type { MediaItem } from '@/common/media'
import type { Position } from '@/common/util/positions'
import type { Sent } from '@/composables/useSend'
import type { Request } from './kinds'

/** What the queue itself notes on an entry. */
interface QueueNotes {
  queueId: string
  /** When its owner had done it: "yyyy-MM-dd HH:mm:ss" */
  savedAt?: string
  /** What went out, until its fate is known: the server is asked for it before anything is sent again. */
  sent?: Sent<Request>
  /** How often the server could not cope with it. */
  failures?: number
  /** The server's refusal. Such an entry is sent again only by hand. */
  refused?: string
}

export interface Summary {
  riskLevel?: unknown
  content?: string
  location?: string
  beginTime?: string
  endTime?: string
  directorName?: string
  supervisionId?: string
  planName?: string
  personName?: string
  /** Which stage of the day it is. */
  stageTitle?: string
}

/** What the records of all kinds hold; the rest is their area's. */
export interface Submission {
  info: Summary
  /** "lng,lat" */
  coordinate?: string
  /** The system of these coordinates: servers take those of the map service. */
  system?: Position['system']
  imageList: MediaItem[]
  isOffline?: '1'
  /** It went out before it came into the queue, and had no answer. */
  sent?: Sent<Request>
}

export interface Queued {
  stage: QueuedStageCommit
  inspection: QueuedInspection
  supervision: QueuedSupervisionRecord
}
export type QueueName = keyof Queued
export type Entry<N extends QueueName = QueueName> = Queued[N] & QueueNotes

export interface UploadHistoryEntry extends Summary {
  queueId: string
  /** 0 a stage, 1 an inspection, 2 a supervision record. */
  dataType: 0 | 1 | 2
  success: boolean
  successText: string
  operateTime: string
  /** The entry as it was sent, to be read when something went wrong. */
  param: Record<string, unknown>
}
