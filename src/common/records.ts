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
  /** This phone has taken it back, paused or resumed it: a list may tell of it as it was before. */
  movedHere?: boolean
}

/** A person as the servers list them: in one of three forms. */
export interface PersonPickItem {
  id?: string
  name?: string
  personId?: string
  personName?: string
  personGroupPathName?: string
  groupPathName?: string
  userName?: string
  userAccount?: string
  person?: { id: string; name: string; userAccount?: string; ucUserId?: string }
  worker?: { groupId?: string; groupName?: string; organizationPathName?: string }
  expiringDate?: number
  discriminator?: string
  productive?: boolean
  pool?: string
  teamId?: string
  tctps?: { specialities?: string[] }[]
  tctpTitles?: string[]
  specialities?: string[]
  path?: string
  pathName?: string
}

/** What somebody has watched and the service may not know yet. It stays on the phone until the service has it. */
export interface Study {
  /** Names it on this phone. */
  key: string
  /** Of its record on the service. */
  id?: string
  /** What makes the record while there is none. */
  record?: Record<string, unknown>
  /** It was sent before, and may have arrived. */
  isAsked?: true
  /** Seconds that were watched. */
  learningDuration: number
  /** The farthest place in the film: who watches it again has still seen it all. */
  readProgressTime: number
}

/** Figures by the names that the service gives them. */
export type Sums = Record<string, number | string | undefined>
