import type { Implicator, Problem, Sharer, Violation } from '@/common/findings'
import type { MediaItem } from '@/common/media'
import type { Sent } from '@/common/operation'
import type { UnfitFile } from '@/common/result'
import type { StageIndex } from '@/common/stages'
import type { Position } from '@/common/util/positions'
import type { Request } from './kinds'

/** How often a server could not cope with it, and when that was counted last. */
interface Failures {
  failures?: number
  failedAt?: number
}

/** What the queue itself notes on an entry. */
interface QueueNotes extends Failures {
  queueId: string
  /** When its owner had done it: "yyyy-MM-dd HH:mm:ss" */
  savedAt?: string
  /** What went out, until its fate is known: the server is asked for it before anything is sent again. */
  sent?: Sent<Request>
  /** The server's refusal. Such an entry is sent again only by hand. */
  refused?: string
  /** It was refused for this photo. */
  badPhoto?: UnfitFile
  /** The file service was in trouble over this one. */
  troubled?: Failures & { path: string }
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

/** What the records of all kinds hold. */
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

/** A stage of a day in the field. */
export interface QueuedStageCommit extends Submission {
  /** The daily plan's id. */
  id: string
  planId: string
  location?: string
  tabCurrentIndex: StageIndex
  directorId?: string
  /** Ids of stored photos that its page has shown: those that it lacks were taken out. */
  shown?: string[]
}

/** A site inspection, as the form builds it for submission. */
export interface QueuedInspection extends Submission {
  planId?: string
  signInTime?: string
  problems: Problem[]
  violations: Violation[]
  sharedImplicators?: Sharer[]
  /** 0 completes an assigned inspection, 1 is a new one. */
  sourceIndex: number
  inspectionDataId?: string
  [member: string]: unknown
}

/** A leader's supervision record. */
export interface QueuedSupervisionRecord extends Submission {
  id?: string
  supervisionId?: string
  leaderCardId?: string
  /** "01" to a team, "02" to a work site. */
  supervisionType?: string
  planId?: string
  groupId?: string
  supervisionDate?: string
  beginTime?: string
  endTime?: string
  /** The server has the record already, and this is a change to it. */
  wasFiled?: boolean
  /** What it was before that change. */
  former?: QueuedSupervisionRecord
  violationList: Violation[]
  sharedImplicators?: Implicator[]
  [member: string]: unknown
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
