import { coordinateOf, type Site } from '@/areas/site/site'
import { codeText, type Code } from '@/common/code'
import type { Problem, Sharer, Violation } from '@/common/findings'
import type { PersonInfo } from '@/common/session/personInfo'
import type { Worker } from '@/common/businessServiceZQ/queries'
import { groupOfKind } from './kinds'
import type { VisitForm } from './useVisitDraft'
import { carriesPoints } from './violationRows'

const unitMembers = [
  'personUnitId',
  'personUnitName',
  'personDeptId',
  'personDeptName',
  'personGroupId',
  'personGroupName',
  'personGroupPath',
  'personGroupPathName',
] as const
/** The unit for which somebody inspects. */
type Unit = Partial<Record<(typeof unitMembers)[number], string>>
export const unitOf = (record: Unit): Unit =>
  Object.fromEntries(unitMembers.map(member => [member, record[member]]))

export interface Inspector extends Unit {
  id: string
  name: string
}
export interface QuestionedPerson {
  personId: string
  personName: string
  type: 'PLAN' | 'SUPERVISION'
}

/** An inspection as it is being written. All of it is kept when the page is left. */
export interface InspectionForm extends Unit, VisitForm {
  /** The assignment that is carried out; empty for a new inspection. */
  id: string
  /** Opened for a day's work or an assignment, not as an inspection of its own. */
  isAssigned?: boolean
  planId: string
  type: string
  speciality: string
  content: string
  location: string
  coverGroupId: string
  coverGroupName: string
  coveGroupPath: string
  signInTime: string
  torture: boolean
  torturers: QuestionedPerson[]
  inspectionLevel: string
  showsLevel: boolean
  proposalDescribe: string
  dataSource: string
  zgfs: string
  inspectors: Inspector[]
  problems: Problem[]
  /** A team's check of itself keeps its violations apart from those of all others. */
  violations: { own: Violation[]; others: Violation[] }
  /** Persons whom the user took out of those who answer with the violators. */
  removedSharers: string[]
  /** Who works there, for naming violators without a network. */
  workers?: Worker[]
  /** The day that is inspected. Its id is missing while only the phone's own copy is known. */
  plan: {
    id?: string
    groupId?: string
    riskLevel?: Code
    beginTime?: string
    endTime?: string
    directorName?: string
    state?: string
  }
}

export const inspectorOf = (person: PersonInfo | undefined): Inspector => ({
  id: person?.id ?? '',
  name: person?.name ?? '',
  personUnitId: person?.unitId,
  personUnitName: person?.unitName,
  personDeptId: person?.deptId,
  personDeptName: person?.deptName,
  personGroupId: person?.groupId,
  personGroupName: person?.groupName,
  personGroupPath: person?.organizationPath,
  personGroupPathName: person?.organizationPathName,
})

export const newInspection = (person: PersonInfo | undefined, now: string): InspectionForm => ({
  id: '',
  planId: '',
  type: '',
  speciality: '',
  content: '',
  location: '',
  coverGroupId: '',
  coverGroupName: '',
  coveGroupPath: '',
  signInTime: now,
  torture: false,
  torturers: [],
  inspectionLevel: '',
  showsLevel: false,
  proposalDescribe: '',
  dataSource: 'APP',
  zgfs: '',
  inspectors: [inspectorOf(person)],
  imageList: [],
  problems: [],
  violations: { own: [], others: [] },
  removedSharers: [],
  plan: {},
  ...unitOf(inspectorOf(person)),
})

/** What was found, photographed and written on site. */
const writtenIn = ({ planId, location, content, ...form }: InspectionForm) => [
  form.proposalDescribe,
  form.imageList,
  form.problems,
  form.violations.own,
  form.violations.others,
  form.torturers,
  // A linked day tells these by itself.
  ...(planId ? [] : [location, content]),
]
export const isBegun = (form: InspectionForm): boolean => writtenIn(form).some(each => each.length > 0)

// --- findings ------------------------------------------------------------------------------------------------------

/** The violations of the chosen kind. Points show only where they count; they are there again after a change back. */
export function violationsOf({ violations, type }: Pick<InspectionForm, 'violations' | 'type'>): Violation[] {
  const listed = violations[groupOfKind(type)]
  if (carriesPoints(type)) return listed
  const without = <P extends { deducted?: number | string }>(people: P[] = []) =>
    people.map(person => ({ ...person, deducted: 0 }))
  return listed.map(violation => ({
    ...violation,
    violators: without(violation.violators),
    share: without(violation.share),
  }))
}

type Findings = Pick<InspectionForm, 'violations' | 'type' | 'removedSharers' | 'isAssigned'>

/** Everybody who answers with the violators, once, less those who were taken out. Violators of a day's work don't. */
export function sharersOfAll(form: Findings): Sharer[] {
  const violations = violationsOf(form)
  const violators = violations.flatMap(violation => violation.violators.map(violator => violator.personId))
  const barred = new Set([...form.removedSharers, ...(form.isAssigned ? violators : [])])
  const found = new Map<string, Sharer>()
  for (const sharer of violations.flatMap(violation => violation.share ?? [])) {
    const id = sharer.id ?? ''
    if (!barred.has(id) && !found.has(id)) found.set(id, sharer)
  }
  return [...found.values()].map(({ id, fines, deducted, personName, role, type }) => ({
    fines,
    deducted,
    personId: id,
    personName,
    role,
    type,
  }))
}

// --- sending -------------------------------------------------------------------------------------------------------

/** What the server takes, but for the photos and findings, which are uploaded first. */
export function inspectionOf(form: InspectionForm, site: Site, now: string) {
  const coordinate = coordinateOf(site)
  const [first] = form.inspectors
  const address = site.location || '无位置信息'
  return {
    planId: form.planId,
    inspectors: form.inspectors.map(({ id }) => ({ personId: id })),
    coordinate,
    speciality: form.speciality,
    content: form.content,
    coverGroupName: form.coverGroupName,
    coveGroupPath: form.coveGroupPath,
    coverGroupId: form.coverGroupId,
    signCoordinate: coordinate,
    signInTime: form.signInTime,
    singOutTime: now,
    location: form.location || address,
    signLocation: address,
    signOutLocation: address,
    sharedImplicators: sharersOfAll(form),
    type: form.type,
    time: form.signInTime,
    date: form.signInTime.slice(0, 10),
    proposalDescribe: form.proposalDescribe,
    dataSource: form.dataSource,
    zgfs: form.zgfs,
    torture: form.torture,
    torturers: form.torture ? form.torturers : [],
    inspectionLevel: codeText(form.inspectionLevel),
    personId: first?.id,
    ...unitOf(form),
  }
}
