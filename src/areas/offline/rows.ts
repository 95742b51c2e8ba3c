/*
 * Brings cached work, waiting records and the upload history into one row shape. offlineRows
 * spreads each record first and sets key and dataType after it, so that they win over members of
 * the same name. Each row also keeps its source under cached, waiting or sent.
 */
import type { Code } from '@/common/code'
import {
  cachedWork,
  uploadHistory,
  waitingRecords,
  type CachedWork,
  type WaitingRecord,
} from '@/areas/offline/offlineWork'
import type { UploadHistoryEntry } from '@/common/locationSaveHelper/queue'

export interface OfflineRow {
  /**
   * Waiting and sent rows use their queueId. Cached work gets its place in the list, 'c0' for the
   * first, so its key changes when the order does.
   */
  key: string
  dataType: 0 | 1 | 2
  riskLevel?: Code
  beginTime?: string
  endTime?: string
  directorName?: string
  location?: string
  content?: string
  planName?: string
  personName?: string
  supervisionType?: string
  stageTitle?: string
  supervisionDate?: string
  leaveTime?: string
  successText?: string
  operateTime?: string
  isToday?: boolean
  cached?: CachedWork
  waiting?: WaitingRecord
  sent?: UploadHistoryEntry
  failed?: boolean
}

/** The three lists of the offline page. */
export const offlineRows = (): OfflineRow[][] => [
  cachedWork().map((cached, at) => ({
    ...(cached.record as Partial<OfflineRow>),
    key: `c${at}`,
    dataType: cached.dataType,
    isToday: cached.isToday,
    cached,
  })),
  waitingRecords().map(waiting => ({
    ...(waiting as Partial<OfflineRow>),
    key: waiting.queueId,
    dataType: waiting.dataType,
    waiting,
  })),
  uploadHistory().map(sent => ({
    ...(sent as Partial<OfflineRow>),
    key: sent.queueId,
    dataType: sent.dataType,
    supervisionType: sent.param.supervisionType as string | undefined,
    sent,
    failed: !sent.success,
  })),
]
