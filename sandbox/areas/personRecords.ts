import { openRoute, refuse, route, type Call } from '../server/routes'
import type { World } from '../world'
import { declaration } from '../world/declarations'
import type { Person } from '../world/people'
import { countedViolators, negativesOf } from '../world/negatives'
import { inForce, membershipOf, papersOf, personRecord, titlesOf, type Papers } from '../world/personRecords'
import { byAccount, commandsOf, draft, newId, openStep, type Row } from '../world/workflow'
import { checkFiles } from './files'
import { pageOf, personOf } from './people'
import { submit } from './workflow'

const ownerOf = ({ world, query, body }: Call): Person =>
  personOf(world, query.personId ?? String(body.personId))
/** Everybody reads archives; only the person writes in his own. */
function ownPapersOf(call: Call): Papers {
  const owner = ownerOf(call)
  if (owner !== call.person) refuse(403, '只能修改本人的信息')
  return papersOf(call.world, owner)
}
const saved = { success: true, message: '保存成功' }

route('GET', '/quv-otp/persons/personId', call => personRecord(call.world, ownerOf(call)))
route('POST', '/quv-otp/persons/personId', call => {
  const { more } = ownPapersOf(call)
  const { person, body } = call
  const { name, photoId, sex, politicalStatus, specialities = [], ...others } = body
  checkFiles(call, photoId === person.photoId ? [] : photoId)
  const speciality = (specialities as string[]).join('|')
  Object.assign(person, { ...(name ? { name } : {}), photoId, sex, politicalStatus, speciality })
  Object.assign(more, others)
  return saved
})

// --- what belongs to a person --------------------------------------------------------------------------------------

const part = (name: string, give: (papers: Papers, call: Call) => unknown) =>
  route('GET', `/quv-otp/persons/personId/${name}`, call => give(papersOf(call.world, ownerOf(call)), call))
for (const list of ['credentials', 'insurances', 'exams', 'evidences'] as const)
  part(list, (papers, { now }) => inForce(papers[list], now))
part('tctps', (papers, { now }) => inForce(papers.tctps, now))
part('trainings', papers => papers.trainings)
part('organization_workers', papers => papers.history)
part('_project_info', papers => papers.project)
part('company_workers/_current', (_, call) => {
  const { team } = ownerOf(call)
  return team?.companyId && !team.id ? { companyName: team.companyName, state: 'WORKING' } : undefined
})
route('GET', '/quv-otp/extra/persons/personId/team_workers/_current', call =>
  membershipOf(call.world, ownerOf(call)),
)
route('GET', '/quv-otp/extra/persons/personId/team_workers', call => {
  const current = membershipOf(call.world, ownerOf(call))
  return [...(current ? [current] : []), ...papersOf(call.world, ownerOf(call)).history]
})

route('POST', '/quv-otp/persons/personId/_project_info', call => {
  ownPapersOf(call).project = call.body
  return saved
})
route('POST', '/quv-otp/out_persons/personId/materials/_batch', call => {
  const papers = ownPapersOf(call)
  const { photoId, credentials = [], insurances = [] } = call.body as Record<string, Row[] | undefined>
  const files = [...credentials, ...insurances].map(row => row.attachmentIds ?? row.attachmentId)
  checkFiles(call, photoId, ...files)
  if (photoId) Object.assign(call.person, { photoId, oauthCheckItems: [] })
  papers.credentials.push(...credentials)
  papers.insurances.push(
    ...insurances.map(row => ({ ...row, attachmentId: (row.attachmentIds as string[]).join() })),
  )
  return saved
})
route('POST', '/quv-otp/person_exams', call => {
  const exam = call.body
  checkFiles(call, exam.attachmentIds)
  ownPapersOf(call).exams.push({ ...exam, speciality: (exam.specialities as string[]).join('|') })
  return saved
})
route('POST', '/quv-otp/person_evidences', call => {
  checkFiles(call, call.body.attachmentId)
  ownPapersOf(call).evidences.push({ ...call.body, id: newId('Z'), valid: true })
  return saved
})
route('POST', '/quv-otp/person_evidences/evidenceId', ({ world, person, query }) => {
  const evidence = papersOf(world, person).evidences.find(each => each.id === query.evidenceId)
  if (!evidence) return refuse(404, '证明不存在')
  evidence.valid = false
  return { success: true, message: '操作成功' }
})

// --- projects, for people who build --------------------------------------------------------------------------------

const departments = Array.from({ length: 45 }, (_, at) => ({
  id: `X${at + 1}`,
  name: `${['云溪', '青岚', '临江'][at % 3]} ${at + 1} 号输变电工程项目部`,
  managementUnitId: 'X-G',
  managementUnitName: '示例省电力建设公司',
  constructionUnitId: `X-S${at % 4}`,
  constructionUnitName: `示例省送变电第${'一二三四'[at % 4]}工程公司`,
}))
route('GET', '/quv-otp/project_depts/_filter', ({ query }) =>
  pageOf(
    departments.filter(each => each.name.includes(query.name ?? '')),
    query,
  ),
)
route('GET', '/quv-otp/project_depts/deptId/project_teams', ({ query }) =>
  ['土建班', '组塔班', '架线班'].map((name, at) => ({ id: `${query.deptId}-${at}`, name })),
)

// --- what a person did ---------------------------------------------------------------------------------------------

route('GET', '/quv-pla/extra/person/violators/personId/_query', call => {
  const person = ownerOf(call)
  const { currentYearDeducted = 0 } = papersOf(call.world, person).more
  const found = countedViolators(call.world).filter(violator => violator.personId === person.id)
  const barred = negativesOf(call.world).filter(
    ({ negativeType, personId }) => negativeType === 'PEOPLE' && personId === person.id,
  )
  const deducted = found.reduce((sum, each) => sum + Number(each.deducted ?? 0), Number(currentYearDeducted))
  return {
    unitName: person.organisation?.pathName.split('/')[1] ?? person.team?.companyName,
    teamName: person.organisation?.name ?? person.team?.name,
    speciality: person.speciality,
    violatorNum: found.length + (currentYearDeducted ? 1 : 0),
    currentDeducted: deducted,
    currentYearDeducted: deducted,
    negativeNum: barred.length,
    negativeDate: barred.at(-1)?.startDate ?? '',
  }
})

route('GET', '/quv-otp/extra/organization_worker_person_tctps/_query', ({ world, query, now }) => {
  const { tctpSpeciality, tctpYear, name = '', organizationId = '' } = query
  const holders = world.people
    .filter(
      person => person.name.includes(name) && (person.organisation?.path ?? '').includes(organizationId),
    )
    .map(person => ({
      person: personRecord(world, person),
      tctps: titlesOf(world, person, now).filter(
        tctp =>
          (!tctpSpeciality || (tctp.specialities as string[]).includes(tctpSpeciality)) &&
          (!tctpYear || String(tctp.year ?? new Date(world.since).getFullYear()) === tctpYear),
      ),
    }))
  return pageOf(
    holders.filter(({ tctps }) => tctps.length),
    query,
  )
})

// --- declarations --------------------------------------------------------------------------------------------------

const commandOfTask = (world: World, taskId: string) =>
  commandsOf(world).find(command => command.steps.slice(1).some(step => step.taskId === taskId)) ??
  refuse(404, '任务不存在')
const task = '/common-activiti/activiti/task'

route('GET', `${task}/getHiTaskVariables/processInstanceId/taskId/taskId`, ({ world, query }) => {
  const command = commandsOf(world).find(each => each.processInstanceId === query.processInstanceId)
  return command?.steps.slice(1).map(({ taskId, variables, operation }) => ({
    taskId,
    variableMap: { ...variables, ...(operation && { operation: operation === '撤销' ? '撤回' : operation }) },
  }))
})
route('GET', `${task}/getTaskVariables/taskId`, ({ world, query }) => {
  const { steps } = commandOfTask(world, query.taskId ?? '')
  return steps.find(step => step.taskId === query.taskId)?.variables ?? {}
})
route('POST', `${task}/saveTaskVariables`, call => {
  const { taskId, variableMap } = call.body as { taskId: string; variableMap: Row }
  const step = openStep(commandOfTask(call.world, taskId))
  if (step?.taskId !== taskId) return refuse(400, '该任务已处理')
  if (!step.deciders.includes(call.person.id)) refuse(403, '您不能处理该任务')
  const results = Object.values((variableMap.personTctpPermitResult ?? {}) as Record<string, Row>)
  checkFiles(call, ...results.map(result => result.examAttachmentIds))
  step.variables = variableMap
  return saved
})
/** The app never declares anybody; the office does. */
openRoute('POST', '/sandbox/declare', ({ world, body, now }) => {
  const people = Object.entries(body as Record<string, string>)
  const form = declaration(
    byAccount(world, 'director'),
    people.map(([account, title]) => [byAccount(world, account), title]),
  )
  const command = draft(world, 'PERSON_TCTP_DECLARE', form, {}, byAccount(world, 'director').id, now)
  submit(world, command, now)
  return { id: command.id }
})
