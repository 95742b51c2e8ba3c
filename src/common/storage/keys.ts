import type { Dictionaries } from '@/common/businessServiceZQ/dictionary'
import type { ErrorLogEntry } from '@/common/errorLog'
import type { ToolServerUser } from '@/common/into/userInfo'
import type { WmqCurrentUser } from '@/common/into/wmqApi'
import type { Entry, QueueName, UploadHistoryEntry } from '@/common/locationSaveHelper/queue/entries'
import type { MediaItem } from '@/common/media'
import type { Kept } from '@/common/serverDay'
import type { LocationStorageInfo } from '@/common/util/positions'
import type { DailyPlan, PersonPickItem, Study, Sums } from '@/common/records'
import type { PersonInfo } from '@/common/session/personInfo'
import type { RememberedLogin } from '@/common/session/remembered'

type Owner = 'phone' | 'person' | 'secret'
export interface Key<T> {
  owner: Owner
  missing: T
  /** What each element of a list must have to be of use. */
  holds?: (element: unknown) => boolean
  /** Only this phone can read its file. */
  isSealed?: true
}

/** Belongs to the phone, whoever is signed in. */
const phone = <T>(missing: T): Key<T> => ({ owner: 'phone', missing })
/** Belongs to the signed-in person and is kept under that person's id. */
const person = <T>(missing: T): Key<T> => ({ owner: 'person', missing })
const isEntry = (element: unknown) => {
  const { queueId, imageList } = element as Partial<Entry>
  return typeof queueId === 'string' && Array.isArray(imageList)
}
/** Records of the signed-in person that wait to be sent. */
const queue = <N extends QueueName>(): Key<Entry<N>[]> => ({ ...person([]), holds: isEntry })
/** ID numbers and the like may stand in it. */
const sealed = <T>(key: Key<T>): Key<T> => ({ ...key, isSealed: true })
/** Credentials, kept in protected storage. */
const secret = <T>(missing: T): Key<T> => ({ owner: 'secret', missing })

/** Every stored key: its value while nothing was written, and whose it is. */
export const keys = {
  /** Replaces the main server's base address when it holds one. */
  saveUrl: phone(''),
  errorData: phone<ErrorLogEntry[]>([]),
  /** The access token. */
  lgmessage: secret(''),
  user_info: secret<RememberedLogin>({}),

  // Who is signed in
  personInfo: phone<PersonInfo | undefined>(undefined),
  zqUserId: phone(''),
  userInfoByUserld: phone<Record<string, unknown>>({}),
  userInfo: phone<Record<string, unknown>>({}),
  /** The same person in the tool-management service. */
  currentUser: phone<WmqCurrentUser | undefined>(undefined),
  /** And on the tool server, with the id that it was asked for. */
  toolServerUser: phone<{ userId: string; record: ToolServerUser } | undefined>(undefined),
  quv_power: phone<string[] | undefined>(undefined),
  quv_powerPC: phone<string[] | undefined>(undefined),
  isDovrane: phone(false),
  /** A sign-in has completed since the app started. */
  logFinish: phone(false),
  /** snapshot album, live video → the first media chooser of the form that opens next */
  checkedPhoto: phone<MediaItem[]>([]),
  /** inspection pages → the inspection form that opens next */
  inspectionData: phone<Record<string, unknown> | undefined>(undefined),
  noDevice: phone<boolean | undefined>(undefined),
  /** An account of the identity platform that is still to be bound. */
  nameCode: phone(''),

  // This phone
  deviceCodeNew: phone(''),
  registrationId: phone(''),
  firstLaunch: phone(false),
  /** When a photo was found that was taken while the system had ended the app. */
  endedByCamera: phone(0),
  /** The last day that the server has told, whatever the phone's clock says. */
  serverDay: phone(''),

  /** The own team, for choosing without a network. */
  teamPeople: sealed(person<PersonPickItem[]>([])),

  // Work without a network: what can be done, what waits to be sent, and what became of it
  lineOff_Plans: person<DailyPlan[]>([]),
  lineOff_Dutys: person<(Record<string, unknown> & { id?: string })[]>([]),
  lineOff_supervision: person<(Record<string, unknown> & { supervisionId?: string })[]>([]),
  /** Who the person is among the leaders, as it was last known. */
  ownLeader: person<{ id: string; name: string } | undefined>(undefined),
  lineOff_commitPlans_array: queue<'stage'>(),
  lineOff_commitDuty_array: queue<'inspection'>(),
  lineOff_commitSupervision_array: queue<'supervision'>(),
  lineOff_uploadHistory: person<UploadHistoryEntry[]>([]),
  /** Who tried to open which padlock, until the server has it on record. */
  lockOpenings: person<{ openTimestamp: number; [member: string]: unknown }[]>([]),

  /** Photos of a stage that was not submitted yet, by day and stage. */
  stageDrafts: person<Record<string, MediaItem[]>>({}),

  /** Forms that were begun and neither sent nor given up, by what they are about. */
  formDrafts: sealed(person<Record<string, object>>({})),

  /** Lessons that were watched, until the education service knows. */
  lessonStudies: sealed(person<Study[]>([])),

  /** The snapshot album. */
  watermarkOffLineArray: person<MediaItem[]>([]),
  /** What could not be read any more, as it was found. */
  damagedFiles: sealed(phone<({ file: string; text: string; time: number } & Kept)[]>([])),

  /** The last known position. */
  locationStorageInfo: phone<LocationStorageInfo | undefined>(undefined),

  /** plan cards, menu → team control and ticket photos */
  workFlowData: phone<{ dailyPlans: DailyPlan[] } | undefined>(undefined),

  /** The day's plan whose code was scanned last when tools were taken for it. */
  expOrder: person(''),

  /** Whose devices a control centre's manager watches. */
  supervisePersonIds: person<string[]>([]),

  /** Who was in the team of a director's last low-voltage repair, by the director's id. */
  bdqx: person<Record<string, { id: string; name: string }[]>>({}),

  /** Codes of the shortcuts on the home tab. */
  userMenus_storage: person<string[]>([]),

  /** A package that was fetched and waits to be installed. */
  update_path: phone<{ path: string; version: string } | undefined>(undefined),
  /** When the newest full package was published. */
  rtime: phone(''),

  /** home tab → workbench: open for editing */
  edit_menu_key: phone(''),

  // Figures of the safety tools, as they were last known
  wmq_home_data1: person<Sums | undefined>(undefined),
  wmq_home_data2: person<Sums | undefined>(undefined),
  wmq_home_manager_data1: person<Sums | undefined>(undefined),
  wmq_home_manager_data2: person<Sums | undefined>(undefined),
  wmq_home_manager_data3: person<Sums | undefined>(undefined),
  wmq_home_manager_data4: person<Sums | undefined>(undefined),
  wmq_home_manager_data5: person<Sums | undefined>(undefined),
  /** This year's suppliers. */
  wmq_home_manager_data6: person<Sums[] | undefined>(undefined),
  wmq_home_manager_data7: person<Sums[] | undefined>(undefined),
  wmq_home_manager_jdxData: person<Sums | undefined>(undefined),
  wmq_home_worker_topdata: person<Sums | undefined>(undefined),

  // Code tables
  globalDicZQ: phone<Dictionaries>({}),
  globalPlaDicZQ: phone<Dictionaries>({}),
  regulations: phone<Record<string, unknown>[]>([]),

  // Maintenance notice
  pauseMessage: phone(''),
  pauseBeginTime: phone(''),
  pauseEndTime: phone(''),
}

export type KeyName = keyof typeof keys
export type Stored<K extends KeyName> = (typeof keys)[K] extends Key<infer T> ? T : never
