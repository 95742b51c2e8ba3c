import { havePower } from '@/common/businessServiceZQ/permissions'
import type { AppEvents } from '@/common/events'
import type { Operation, Rest } from '@/common/operation'
import type { Result } from '@/common/result'
import type { PersonInfo } from '@/common/session/personInfo'
import { peek } from '@/common/storage'
import type { PageHandle } from '@/platform/pages'
import type { Entry, QueueName, UploadHistoryEntry } from './entries'

export interface Request {
  path: string
  body: Record<string, unknown>
}

/** How a kind of record gets to the server, at once or later. */
export interface Road<N extends QueueName> extends Pick<Operation<Request>, 'before' | 'makes'> {
  /** Uploads what is new and builds the request. `keep` puts the file ids into storage. */
  prepare: (entry: Entry<N>, keep?: () => Promise<void>) => Promise<Result<Request>>
  traces: (sent: Request) => Promise<Result<string[]>>
  /** Whether nothing was written on the record since this went out. */
  isAsSent: (entry: Entry<N>, sent: Request) => Promise<boolean>
  /**
   * What becomes of an entry that was written on after this went out and arrived, or of all of it where somebody else was
   * first. Where it goes on elsewhere, the way there: the entry is given up before. Nothing when its owner doesn't want that,
   * or when there is no question of it.
   */
  rest: (
    entry: Entry<N>,
    sent: Request | undefined,
    found: string[],
    keep: () => Promise<void>,
  ) => Promise<
    Result<Rest<Partial<Entry<N>>> | { there: (open?: PageHandle['replace']) => unknown } | undefined>
  >
  /** Puts what the server has taken into what the phone keeps for times without a network. */
  updateKept: (entry: Entry<N>) => Promise<void>
}

/** A kind of record that can wait on the phone. The area that it belongs to knows all about it. */
export interface Kind<N extends QueueName> {
  key: 'lineOff_commitPlans_array' | 'lineOff_commitDuty_array' | 'lineOff_commitSupervision_array'
  dataType: UploadHistoryEntry['dataType']
  /** Told to the lists that show it. */
  event: Extract<keyof AppEvents, 'refreshHomeDailyPlans' | 'refreshHomeOnDutys' | 'refreshHomeSupervisions'>
  /** Who has one of these may file such records, unless that kind of person is barred. */
  powers: string[]
  barred?: PersonInfo['discriminator']
  /** Entries of the same line wait for each other; without it each goes by itself. */
  line?: (entry: Entry<N>) => string
  /** Whether it must arrive before another one of its line. */
  precedes?: (entry: Entry<N>, other: Entry<N>) => boolean
  /** Its page takes it back when the server has failed over it too often; what has none is tried on. */
  goesBack?: true
  /** The start needn't load it. */
  road: () => Promise<Road<N>>
}

type Kinds = { [N in QueueName]: Kind<N> }
const kinds = {} as Kinds
/** The areas hand in their kinds when the app starts. */
export const registerKinds = (given: Kinds): void => void Object.assign(kinds, given)

export const kindOf = <N extends QueueName>(name: N): Kind<N> => kinds[name] as unknown as Kind<N>
/** Whether the person's present role may file such records. */
export function mayFile(name: QueueName): boolean {
  const { powers, barred } = kindOf(name)
  return powers.some(havePower) && !(barred && peek('personInfo')?.discriminator === barred)
}
export const queueNames = (): QueueName[] => Object.keys(kinds) as QueueName[]
