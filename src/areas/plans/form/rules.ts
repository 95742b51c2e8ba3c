import { dictionary, personDictionary, type DictionaryEntry } from '@/common/businessServiceZQ/dictionary'
import type { PlanData } from './record'

// The director decides which specialities there are to choose from, the speciality the work types, the work type the
// work characters, and the work character the ticket categories.

export interface Director {
  /** Holds the qualification to direct work. */
  isFzr: boolean
  specialities: string[]
}

type Entries = readonly DictionaryEntry[]
const pick = (entries: Entries, values: string[]) => entries.filter(entry => values.includes(entry.value))
const childrenOf = (entries: Entries, value: string): Entries =>
  entries.find(entry => entry.value === value)?.children ?? []

export function specialityList({ isFzr, specialities }: Director): Entries {
  const all = personDictionary('Speciality')
  return isFzr ? specialities.flatMap(value => pick(all, [value])) : pick(all, ['01', '02', '03', '04', '15'])
}

/** What somebody without the qualification may direct; no entry for a speciality stands for all of it. */
const simpleWork: Record<string, string[]> = {
  '01': ['0103'],
  '02': ['0202', '0203'],
  '03': ['0301', '0302', '0303'],
}

export function workTypeList({ isFzr }: Director, speciality: string): Entries {
  const all = childrenOf(personDictionary('Speciality'), speciality)
  if (isFzr || speciality === '04' || speciality === '15') return all
  return pick(all, simpleWork[speciality] ?? [])
}

type Kind = Pick<PlanData, 'speciality' | 'workType' | 'workCharacter' | 'dataSource' | 'rushRepair'>

const hasOwnCharacters = ({ speciality, workType }: Kind) => speciality === '04' || workType === '0305'

export function workCharacterList({ isFzr }: Director, plan: Kind): Entries {
  if (hasOwnCharacters(plan))
    return childrenOf(childrenOf(personDictionary('Speciality'), plan.speciality), plan.workType)
  const isTakenOver = !!plan.dataSource && plan.dataSource !== 'QUV'
  const withoutOther = !plan.rushRepair && ['01', '02', '19'].includes(plan.speciality)
  return dictionary('WorkCharacter').filter(
    ({ value, name }) =>
      value.length === 2 &&
      (isFzr || value !== '01' || isTakenOver) &&
      !(withoutOther && name.trim() === '其他'),
  )
}

export const ticketCategoryList = (director: Director, plan: Kind): Entries =>
  childrenOf(workCharacterList(director, plan), plan.workCharacter)

/** What follows when the user chooses: the lists below begin anew. */
export const choices = {
  speciality(plan: PlanData, value: string, director: Director) {
    plan.speciality = value
    choices.workType(plan, workTypeList(director, value)[0]?.value ?? '')
  },
  workType(plan: PlanData, value: string) {
    plan.workType = value
    choices.workCharacter(plan, '')
  },
  workCharacter(plan: PlanData, value: string) {
    plan.workCharacter = value
    plan.ticketCategory = ''
  },
}

/** The kind of work for another director: as chosen, as far as that one may direct it. */
export function keepKind(
  plan: PlanData,
  director: Director,
  { speciality, workType, workCharacter, ticketCategory = '' }: Partial<PlanData> = { ...plan },
): void {
  const offers = (list: Entries, value = '') => list.some(entry => entry.value === value)
  const specialities = specialityList(director)
  const stays = offers(specialities, speciality)
  choices.speciality(plan, (stays && speciality) || specialities[0]?.value || '', director)
  if (!stays || !offers(workTypeList(director, plan.speciality), workType)) return
  choices.workType(plan, workType!)
  if (offers(workCharacterList(director, plan), workCharacter))
    Object.assign(plan, { workCharacter, ticketCategory })
}

// --- what is asked for -------------------------------------------------------------------------------------------------

const withEquipment = ['0107', '0101', '0108', '0110', '0305', '1601']
export const needsEquipmentOwner = ({ workType }: PlanData): boolean => withEquipment.includes(workType)

export const needsProjectCode = ({ projectType }: PlanData): boolean => ['01', '02'].includes(projectType)

const isDistributionProject = ({ speciality, workType }: PlanData) =>
  speciality === '03' && workType === '0305'
export const needsContractors = isDistributionProject
export const hasProjectCode = (plan: PlanData): boolean => isDistributionProject(plan) || !!plan.projectType

/** Patrols and small repairs. */
const isSimple = ({ workCharacter }: PlanData) => ['02', '03'].includes(workCharacter)
export const needsDocuments = (plan: PlanData, level: number | undefined): boolean =>
  level !== undefined && level < 4 && !isSimple(plan)

// --- the name of the work ------------------------------------------------------------------------------------------------

const longest = 500
const namedByPlace =
  '0107 0101 0108 0103 0109 0110 0111 0112 0306 0304 0302 0303 0301 0201 0203 0202 0204 1501 1502 1503 0703 1801 0601 0409 0405 0401 0402 0410 1601'.split(
    ' ',
  )

const isDescribed = ({ location, content, workType, workCharacter, speciality }: PlanData) =>
  !!location && !!content && !!workType && (!!workCharacter || speciality === '08')

/** Place and content are the whole name, which the user does not see. */
const isComposed = (plan: PlanData): boolean =>
  isDescribed(plan) && plan.speciality !== '08' && isSimple(plan)

/** Whether the user sees the name, and so has to give one. */
export const showsName = (plan: PlanData): boolean => isDescribed(plan) && !isComposed(plan)

/** The name that follows from the other fields; empty when only the user can give it. */
export function nameOf(plan: PlanData): string {
  const { location, content, workType, relocation, otherExternalPlan } = plan
  if (relocation || otherExternalPlan) return ''
  return namedByPlace.includes(workType) || isComposed(plan) ? location + content : ''
}

/**
 * The name after the user changed something that it depends on; `computed` is the name that followed from the fields
 * before. What the user typed gives way only when another name follows from them now, or when nobody would see it.
 */
export function renamed(plan: PlanData, computed: string): { name: string; isTooLong: boolean } {
  const next = nameOf(plan)
  const isTyped = !isComposed(plan) && !!plan.plaAbstract && plan.plaAbstract !== computed.slice(0, longest)
  const name = isTyped && (!next || next === computed) ? plan.plaAbstract : next
  return { name: name.slice(0, longest), isTooLong: name.length > longest && showsName(plan) }
}

/** The voltage that a text names; of several the one nearest to the end of the list. */
export const voltageIn = (text: string): string | undefined =>
  dictionary('Voltage').findLast(({ name }) => !!name && text.includes(name))?.value
