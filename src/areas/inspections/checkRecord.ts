/*
 * Fetches inspections that were carried out, with their parts, and tells how a page shows what
 * they found. Requests hand on a Result, so a failure reaches the caller instead of an empty list.
 * The violations come in two steps, first the list and then the violators of each. The field lists
 * then turn such records into labelled values, most plainly by key and some through a function.
 */
import { getViolators } from '@/areas/violations/record'
import { dictionary, getZQGloPlaDicTitle } from '@/common/businessServiceZQ/dictionary'
import { codeText, same, type CodeLike } from '@/common/code'
import type { Sharer, Violator } from '@/common/findings'
import { get, withQuery, type Options } from '@/common/httpServiceZQ'
import { done, foundOf, listOf, together, type Result } from '@/common/result'
import type { Field } from '@/components/card/fields'

/** An inspection that was carried out, as its own page shows it. */
export interface CheckRecord {
  id: string
  planId?: string
  /** Who carried it out. */
  personId?: string
  personName?: string
  type?: string
  torture?: boolean
  attachmentIds?: string[]
  proposalDescribe?: string
  completeTime?: string
  content?: string
  location?: string
  inspectionLevel?: CodeLike
}
interface FoundViolation {
  id: string
  description?: string
  remark?: string
  character?: CodeLike
  /**
   * Set by getViolations from calls of their own; whatever the list itself carries under this name
   * is overwritten.
   */
  violators: Violator[]
}
export interface FoundProblem {
  id: string
  /** Codes, joined by "|". */
  problemType?: string
  description?: string
  attachmentIds?: string[]
}
type InspectionPart = 'inspectors' | 'problems' | 'torturers' | 'implicators' | 'violations'

/** All inspections of a day's work, or a single one. */
export async function getRecords({ planId, id }: Partial<CheckRecord>): Promise<Result<CheckRecord[]>> {
  // planId wins where both are given, since a plan can have several inspections. The single record
  // below is wrapped in an array, so callers read both answers alike.
  if (planId) return listOf(await get(withQuery('/quv-pla/plans/planId/inspections', { planId })))
  const path = withQuery('/quv-pla/inspections/inspectionId', { inspectionId: id })
  const reply = foundOf(await get<CheckRecord | undefined>(path))
  return reply.success ? done([reply.data]) : reply
}

/**
 * The part becomes the end of the path. Nothing checks T against it at run time, so the caller has
 * to name the type that fits.
 */
export const getPart = async <T>(
  inspectionId: string,
  part: InspectionPart,
  options?: Options,
): Promise<Result<T[]>> =>
  listOf(
    await get<T[]>(withQuery(`/quv-pla/inspections/inspectionId/${part}`, { inspectionId }), {}, options),
  )

/** Each with its violators. */
export async function getViolations(inspectionId: string): Promise<Result<FoundViolation[]>> {
  const found = await getPart<FoundViolation>(inspectionId, 'violations')
  if (!found.success) return found
  // The calls for all violations start at once. If their joint result fails, no violation is
  // returned at all, rather than some without their violators.
  const violators = await together<Violator[][]>(...found.data.map(({ id }) => getViolators<Violator>(id)))
  if (!violators.success) return violators
  // Violations and violators are paired by position alone, so neither list may be filtered or
  // sorted before this.
  return done(found.data.map((violation, at) => ({ ...violation, violators: violators.data[at]! })))
}

/**
 * For "03|01|06" the names of 01 and 03 remain, in that order. With "06" alone nothing remains,
 * and problemFields shows the description in its place.
 */
const otherProblem = '06'
/** What kind of problem it is; "other" says nothing beside its description. */
export const problemKinds = ({ problemType }: FoundProblem): string =>
  codeText(problemType)
    .split('|')
    .filter(code => code && code !== otherProblem)
    .sort((a, b) => Number(a) - Number(b))
    .map(code => dictionary('DiscoveProblemType').find(({ value }) => same(value, code))?.name)
    .filter(Boolean)
    .join('、')

/**
 * One violator's points stand bare. Among several, each figure needs its name in front, and a
 * missing one is shown as 0.
 */
const points = ({ violators }: FoundViolation) =>
  violators.length === 1
    ? violators[0]!.deducted
    : violators.map(({ personName, deducted }) => `${personName ?? ''} ${codeText(deducted) || 0}`)
export const violationFields: Field<FoundViolation>[] = [
  {
    label: '违章人员',
    people: ({ violators }) =>
      violators.map(({ personId, personName }) => ({ id: personId, name: personName })),
  },
  { label: '违章情况', key: 'remark' },
  { label: '违章性质', key: 'character', dict: 'ViolationCharacter' },
  { label: '违章记分', value: points },
  { label: '违章条例', key: 'description' },
]
export const problemFields: Field<FoundProblem>[] = [
  { label: '问题', value: problem => problemKinds(problem) || problem.description },
  {
    label: '其他',
    key: 'description',
    // Where no kind has a name, the field above shows the description already, and without this
    // condition it would appear twice.
    when: problem => problem.description && problemKinds(problem),
  },
]

const sharer: Field<Sharer>[] = [
  { label: '人员名称', people: ({ personId, personName }) => [{ id: personId, name: personName }] },
  { label: '角色', key: 'role', dict: 'ImplicatorRole' },
  { label: '责任类型', key: 'type', dict: 'ImplicatorType' },
]
/**
 * Kept apart from `sharer` because related people have their points placed before it.
 */
const fines: Field<Sharer> = { label: '罚款', key: 'fines' }
/** Who answers for the violators, and who shares what they pay. */
export const sharerSections = [
  { title: '连带人员', type: 'RELATED', fields: [...sharer, { label: '违章扣分', key: 'deducted' }, fines] },
  { title: '共担人员', type: 'SHARED', fields: [...sharer, fines] },
]

export const levelOf = ({ inspectionLevel }: CheckRecord): string =>
  getZQGloPlaDicTitle('InspectionLevel', inspectionLevel)
