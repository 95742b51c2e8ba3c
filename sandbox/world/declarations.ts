/*
 * Builds a declaration of people for titles, checks its two stages and finally files the titles
 * that were won. The answers are not copied into the declaration: they are read from the variables
 * of the command's steps, reviews from userTask1 and exam results from userTask3. Reviews are kept
 * by title and person, results by person alone, so one exam counts for all titles of a person.
 */
import { addDays, formatDate } from '../../src/common/public/dates'
import { refuse } from '../server/routes'
import type { World } from '.'
import type { Person } from './people'
import { papersOf } from './personRecords'
import { openStep, personBy, type Command, type Row, type Stage } from './workflow'

/**
 * The activity ids are also written out in the lookups below and have to change together with
 * them.
 */
export const declarationStages: Stage[] = [
  { activityId: 'userTask1', activityName: '资格审核' },
  { activityId: 'userTask3', activityName: '考试评聘' },
]

interface Declared extends Row {
  personId: string
  title: string
}
const declared = (command: Row) => command.tctps as Declared[]

/** Who shall hold which title. Whoever is declared for two stands there twice. */
export function declaration(department: Person, people: [Person, string][]): Row {
  // An organisation goes before a team; with neither, the group has an empty id and name.
  const { id, name } = department.organisation ?? department.team ?? { id: '', name: '' }
  return {
    name: department.name,
    groupId: id,
    groupName: name,
    tctpCount: new Set(people.map(([person]) => person.id)).size,
    tctps: people.map(([person, title], at) => ({
      personId: person.id,
      personName: person.name,
      personGroupName: person.organisation?.name ?? person.team?.name,
      title,
      specialities: [person.speciality],
      workTypes: ['0301', '0302'],
      tctpQualification: at % 3 === 2 ? {} : { trainAttachmentId: `a5${String(at).padStart(30, '0')}` },
    })),
  }
}

/** What the reviewers wrote about a title: agreed or not, by person. */
const reviewOf = ({ steps }: Command, title: string) =>
  (steps.find(step => step.activityId === 'userTask1')?.variables?.[
    `${title.toLowerCase()}TctpPermitResult`
  ] ?? {}) as Record<string, boolean>
const resultsOf = ({ steps }: Command) =>
  (steps.find(step => step.activityId === 'userTask3')?.variables?.personTctpPermitResult ?? {}) as Record<
    string,
    { examScore?: string; examQualified?: boolean }
  >
/**
 * Only an explicit false removes a title. A missing answer counts as agreed here, which is why the
 * review stage first demands an answer for every entry.
 */
const accepted = (command: Command) =>
  declared(command.command).filter(({ personId, title }) => reviewOf(command, title)[personId] !== false)

/** Everybody is reviewed before the exam, and examined before the appointment. */
export function checkDeclaration(_form: Row, _now: number, command: Command): void {
  // Any other open step, or none, is judged as the exam. A review is complete once each person has
  // an entry, be it true or false. An empty examScore counts as missing, while "0" counts as
  // given. If nobody was accepted, the exam check passes.
  const isReview = openStep(command)?.activityId === 'userTask1'
  const complete = isReview
    ? declared(command.command).every(({ personId, title }) => personId in reviewOf(command, title))
    : accepted(command).every(({ personId }) => resultsOf(command)[personId]?.examScore)
  if (!complete) refuse(400, isReview ? '还有人员没有审核' : '还有人员没有成绩')
}

/** Whoever passed holds the title from now on. */
export function appoint(world: World, command: Command): void {
  for (const { personId, title, specialities, workTypes } of accepted(command)) {
    const person = personBy(world, personId)
    // Passing over one person keeps the rest going: someone who is unknown or did not qualify
    // simply gets no title.
    if (!person || !resultsOf(command)[personId]?.examQualified) continue
    // The year of validity runs from the making of the world, not from the moment of appointment.
    papersOf(world, person).tctps.push({
      title,
      specialities,
      workType: (workTypes as string[])[0],
      unitName: command.command.groupName,
      validityDate: formatDate(addDays(new Date(world.since), 365)),
    })
  }
}
