import { getDictText } from '@/common/businessServiceZQ/dictionary'
import { codeText, same, type Code } from '@/common/code'
import { get, withQuery, type Options } from '@/common/httpServiceZQ'
import { foundOf, listOf, together, type Result } from '@/common/result'
import type { PersonInfo } from '@/common/session'
import type { CardHead, Field, State, Tone } from '@/components/card/fields'

export interface Violation {
  id: string
  /** A leader's visit has none. */
  inspectionId?: string
  inspectionType?: string
  inspectionMethod?: Code
  recorderId?: string
  recorderName?: string
  /** The clause that was broken, and what was seen. */
  description?: string
  remark?: string
  category?: Code
  character?: Code
  type?: string
  score?: Code
  attachmentIds?: string[]
}

/** One of those who committed a violation. Each of them goes his own way from there. */
export interface Violator {
  id: string
  violationId: string
  planId?: string
  personId: string
  personName?: string
  personGroupName?: string
  deducted?: Code
  fines?: Code
  state?: string
  /** Appeals that are left. */
  appealFrequency?: Code
  /** Ids of what was applied for, oldest first, joined by ",". */
  appealBusinessKeys?: string
  correctBusinessKeys?: string
  closeBusinessKeys?: string
}

/** The visit that found it. */
export interface Visit {
  type?: string
  completeTime?: string
  coverGroupId?: string
  /** From the province down, joined by "/". */
  coverGroupName?: string
  coveGroupPath?: string
}

export const getViolation = async (violationId: string, options?: Options) =>
  foundOf(
    await get<Violation | undefined>(
      withQuery('/quv-pla/violations/violationId', { violationId }),
      {},
      options,
    ),
  )
/** What a leader's visit has found. */
export const getFound = async <V = Violation>(recordId = '', options?: Options) =>
  listOf(
    await get<V[] | undefined>(
      withQuery('/quv-pla/supervision/getViolation/id', { id: recordId }),
      {},
      options,
    ),
  )
/** The lists of what a visit has found leave out the photos. */
export const withPhotos = async (
  found: Result<Pick<Violation, 'id'>[]>,
  options?: Options,
): Promise<Result<Violation[]>> =>
  found.success ? together(...found.data.map(({ id }) => getViolation(id, options))) : found
export const getViolators = async <V = Violator>(violationId: string) =>
  listOf(await get<V[] | undefined>(withQuery('/quv-pla/violations/violationId/violators', { violationId })))

/** The violator himself, or a safety officer of the unit that was inspected or of a department above it. */
export const actsFor = (
  { id, roles, deptId }: PersonInfo,
  { personId }: Violator,
  { coverGroupId, coveGroupPath }: Visit = {},
): boolean =>
  same(id, personId) ||
  (!!deptId &&
    roles.includes('MAIN_SAFETY_OFFICER') &&
    [codeText(coverGroupId), ...codeText(coveGroupPath).split('/')].includes(deptId))

const tones: Record<string, Tone> = {
  COMMITTED: 'warn',
  CONFIRMED: 'warn',
  APPEALING: 'busy',
  COMPLETED: 'busy',
  CLOSED: 'good',
}
export const violatorState = ({ state = '' }: Pick<Violator, 'state'>): State => ({
  text: getDictText('ViolatorState', state),
  tone: tones[state],
})

export const violatorHead: CardHead<Violator> = {
  title: violator => violator.personName,
  personId: violator => violator.personId,
  where: violator => [violator.personGroupName],
  state: violatorState,
}
export const violatorFields: Field<Violator>[] = [
  { label: '违章扣分', key: 'deducted' },
  { label: '处罚金额', key: 'fines' },
]
