import type { Code, CodeLike } from './code'

export type DailyState =
  'NOT_STARTED' | 'WORKING' | 'FINISHED' | 'COMPLETED' | 'PAUSED' | 'SUSPEND' | 'REVOKED'

/** A work plan of several days, or one of its days: both have one form. */
export interface Plan {
  id: string
  parentId?: string
  periodType?: 'WHOLE' | 'DAILY'
  state?: DailyState
  dataSource?: 'QUV' | 'NEWKRD'
  beginTime?: string
  endTime?: string
  location?: string
  content?: string
  plaAbstract?: string
  directorId?: string
  directorName?: string
  groupId?: string
  groupName?: string
  groupPathName?: string
  speciality?: Code
  workType?: Code
  workCharacter?: Code
  projectType?: Code
  riskLevel?: Code
  creatorId?: string
  [member: string]: unknown
}

export interface DailyPlan extends Plan {
  /** "yyyyMMdd" */
  period?: string
  /** The day has its team. */
  dataIntegrity?: boolean
  dailyRisk?: Code
  startTime?: string
  finishTime?: string
  completeTime?: string
  startingLocation?: string
  startingCoordinateX?: CodeLike
  startingCoordinateY?: CodeLike
  /** "app" the phone, "21" a control ball, "25" a helmet */
  startPositionType?: string
  personArray?: { id: string }[]
}
