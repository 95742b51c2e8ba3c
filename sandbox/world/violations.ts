import { addDays, formatDate } from '../../src/common/public/dates'
import { refuse } from '../server/routes'
import type { World } from '.'
import { fieldworkOf, type Inspection } from './fieldwork'
import { clausesOf } from './library'
import type { Person } from './people'
import { byAccount, commit, draft, end, newId, timeOf, type Command, type Row } from './workflow'

type ViolatorState = 'COMMITTED' | 'APPEALING' | 'CONFIRMED' | 'COMPLETED' | 'CLOSED' | 'REVOKED'
export interface Violator extends Row {
  id: string
  violationId: string
  personId: string
  state: ViolatorState
  /** Appeals that are left. */
  appealFrequency: number
}
export interface Violation extends Row {
  id: string
  inspectionId?: string
  violators: Violator[]
}

/** Of inspections and of leaders' visits, the newest last. */
export function violationsOf(world: World): Violation[] {
  const { inspections, records } = fieldworkOf(world)
  const found = [...inspections.map(each => each.violations), ...records.map(each => each.violationList)]
  return found.flatMap(violations => (violations ?? []) as Violation[])
}
export const violatorsOf = (world: World): Violator[] =>
  violationsOf(world).flatMap(violation => violation.violators)
export const inspectionOf = (world: World, { inspectionId }: Row) =>
  fieldworkOf(world).inspections.find(each => each.id === inspectionId)

/** What the server makes of the violations that somebody has found. */
export function recordViolations(
  world: World,
  found: unknown,
  recorder: Person,
  { id, ...visit }: Partial<Inspection>,
  idFor = newId,
): Violation[] {
  return ((found ?? []) as Row[]).map(({ violators, ...violation }) => {
    const { id: _, ...clause } = clausesOf(world).find(each => each.id === violation.regulationId) ?? {}
    const about = { violationId: idFor('V'), inspectionId: id, planId: visit.planId }
    return {
      ...clause,
      ...violation,
      ...about,
      id: about.violationId,
      inspectionType: visit.type,
      inspectionMethod: ['BY_VIDEO', 'BY_FAR'].includes(String(visit.type)) ? '2' : '1',
      recorderId: recorder.id,
      recorderName: recorder.name,
      violators: ((violators ?? []) as Row[]).map((violator): Violator => {
        const person = world.people.find(each => each.id === violator.personId)
        return {
          ...violator,
          ...about,
          id: idFor('X'),
          personId: String(violator.personId),
          personName: person?.name,
          personGroupName: person?.organisation?.pathName ?? person?.team?.name,
          state: 'COMMITTED',
          commitTime: visit.completeTime,
          appealFrequency: 2,
        }
      }),
    }
  })
}

// --- what becomes of a violator --------------------------------------------------------------------------------------

interface Procedure {
  from: ViolatorState[]
  /** Where the violator lists its commands. */
  keys: string
  /** While it waits for a decision, and once it is approved. */
  during?: ViolatorState
  leadsTo: ViolatorState
  /** Of the form. */
  must: string
}
const procedures: Record<string, Procedure> = {
  VIOLATION_APPEAL: {
    from: ['COMMITTED'],
    keys: 'appealBusinessKeys',
    during: 'APPEALING',
    leadsTo: 'REVOKED',
    must: 'reason',
  },
  VIOLATION_CORRECT: {
    from: ['COMMITTED', 'CONFIRMED'],
    keys: 'correctBusinessKeys',
    leadsTo: 'COMPLETED',
    must: 'content',
  },
  VIOLATION_CLOSE: {
    from: ['COMPLETED'],
    keys: 'closeBusinessKeys',
    leadsTo: 'CLOSED',
    must: 'closeContent',
  },
}

export const violatorOf = (world: World, { viewMap }: Command): Violator =>
  violatorsOf(world).find(each => each.id === viewMap.violatorId) ?? refuse(404, '违章人员不存在')

/** The violator himself, or a safety officer of the unit that was inspected. */
export function actsFor(world: World, person: Person, violator: Violator): boolean {
  if (person.id === violator.personId) return true
  const path = String(inspectionOf(world, violator)?.coveGroupPath ?? '')
  return (
    person.roles.includes('MAIN_SAFETY_OFFICER') &&
    path.split('/').includes(person.organisation?.id ?? 'nowhere')
  )
}

const isOpen = (world: World, id: string) =>
  world.part('workflow', () => [] as Command[]).some(command => command.id === id && !command.endTime)

export function apply(
  world: World,
  defineKey: string,
  violator: Violator,
  form: Row,
  by: Person,
  deciders: Person[],
  now: number,
): Command {
  const { from, keys, during, leadsTo, must } = procedures[defineKey]!
  if (!actsFor(world, by, violator)) refuse(403, '您不能处理该违章')
  if (!from.includes(violator.state)) refuse(400, '违章当前状态不能进行该操作')
  if (defineKey === 'VIOLATION_APPEAL' && !violator.appealFrequency) refuse(400, '申诉次数已用完')
  if (!form[must]) refuse(400, '内容不能为空')
  const known = String(violator[keys] ?? '')
    .split(',')
    .filter(Boolean)
  if (known.some(id => isOpen(world, id))) refuse(400, '已有申请正在审核')

  const violation = violationsOf(world).find(each => each.id === violator.violationId)!
  const visit = inspectionOf(world, violation)
  const command = draft(
    world,
    defineKey,
    form,
    {
      violatorId: violator.id,
      violationId: violation.id,
      personName: violator.personName,
      deducted: violator.deducted,
      fines: violator.fines,
      violationType: violation.type,
      description: violation.description,
      coverGroupName: visit?.coverGroupName,
      inspectionTime: visit?.completeTime,
      inspectionType: violation.inspectionType,
    },
    by.id,
    now,
  )
  violator[keys] = [...known, command.id].join()
  commit(command, deciders, now)
  violator.state = during ?? violator.state
  if (!deciders.length) {
    end(command, '同意', now)
    violator.state = leadsTo
  }
  return command
}

/** An appeal has expired once the violator went on without it. */
export function checkTimely(world: World, command: Command): void {
  const { state } = violatorOf(world, command)
  const { during, from } = procedures[command.defineKey]!
  const fits = during ? state === during : [...from, 'APPEALING'].includes(state)
  if (!fits) refuse(400, during ? '申诉已过期' : '该违章已处理')
}
export const approved = (world: World, command: Command): void =>
  void (violatorOf(world, command).state = procedures[command.defineKey]!.leadsTo)

/** Rejected or withdrawn: an appeal is used up, anything else leaves the violator as he was. */
export function refused(world: World, command: Command): void {
  const violator = violatorOf(world, command)
  if (command.defineKey !== 'VIOLATION_APPEAL' || violator.state !== 'APPEALING') return
  violator.state = 'COMMITTED'
  violator.appealFrequency--
}

// --- what was found before the world began ---------------------------------------------------------------------------

interface Seed {
  daysAgo: number
  by: string
  type: string
  /** Who leads the team that was inspected. */
  at: string
  clause: string
  remark: string
  /** The violators, and what has become of them since. */
  since: Record<string, string>
  /** What else the inspection brought. */
  more?: (world: World) => Row
}
const seeds: Seed[] = [
  {
    daysAgo: 24,
    by: 'auditor',
    type: 'BY_SELF',
    at: 'worker3',
    clause: '工作负责人未佩戴明显标识',
    remark: '工作负责人未穿红马甲',
    since: { worker3: 'appeal confirm' },
  },
  {
    daysAgo: 12,
    by: 'supervisor',
    type: 'BY_SAFETY',
    at: 'director',
    clause: '梯子使用时无人扶持',
    remark: '登梯更换熔丝时梯子无人扶持',
    since: { member: 'correct approve close', worker2: 'appeal approve' },
  },
  {
    daysAgo: 5,
    by: 'supervisor',
    type: 'BY_SAFETY',
    at: 'worker3',
    clause: '接地线装设时人体触碰未接地的导线',
    remark: '装设接地线时手扶未接地的导线',
    since: { worker4: 'correct approve' },
  },
  {
    daysAgo: 2,
    by: 'supervisor',
    type: 'BY_SAFETY',
    at: 'director',
    clause: '作业现场未按要求设置围栏和标示牌',
    remark: '23 号杆道路侧未设置围栏',
    since: { worker1: 'appeal reject', member: '' },
    more: world => {
      const [director, member] = ['director', 'member'].map(account => byAccount(world, account))
      return {
        proposalDescribe: '道路旁作业前先落实交通疏导',
        torture: true,
        torturers: [{ personId: member!.id, personName: member!.name, type: 'PLAN' }],
        problems: [
          {
            description: '工具袋放在道路上，未收纳',
            suggestion: '工具统一放入围栏内',
            deadline: formatDate(addDays(new Date(world.since), 5)),
            liableGroupId: director!.organisation?.id,
            liablePersonId: director!.id,
            attachmentIds: [`a9${'0'.repeat(30)}`],
          },
          { problemType: '03|01|06', description: '现场饮水点离作业点太近' },
        ],
        sharedImplicators: [
          {
            personId: director!.id,
            personName: director!.name,
            type: 'RELATED',
            role: 'DIRECTOR',
            deducted: 1,
            fines: 100,
          },
        ],
      }
    },
  },
  {
    daysAgo: 1,
    by: 'supervisor',
    type: 'BY_SAFETY',
    at: 'worker3',
    clause: '进入作业现场未正确佩戴安全帽',
    remark: '作业人员下颏带未系紧',
    since: { worker3: 'appeal', worker4: 'correct' },
  },
  // Each of these bars its violator from work.
  {
    daysAgo: 150,
    by: 'supervisor',
    type: 'BY_SAFETY',
    at: 'worker3',
    clause: '高处作业、攀登或转移作业位置时失去保护',
    remark: '下杆时未使用后备保护绳',
    since: { worker4: 'correct approve close' },
  },
  {
    daysAgo: 40,
    by: 'supervisor',
    type: 'BY_SAFETY',
    at: 'worker3',
    clause: '作业点未在接地保护范围',
    remark: '作业点大号侧未装设接地线',
    since: { worker4: 'correct approve close' },
  },
  {
    daysAgo: 3,
    by: 'supervisor',
    type: 'BY_SAFETY',
    at: 'director',
    clause: '漏挂接地线或漏合接地刀闸',
    remark: '低压侧未装设接地线',
    since: { worker2: 'correct approve close' },
  },
]

const forms: Record<string, [defineKey: string, form: Row]> = {
  appeal: ['VIOLATION_APPEAL', { reason: '当时正在休息区喝水，不在作业区内' }],
  correct: [
    'VIOLATION_CORRECT',
    { content: '已重新学习安全规程，现场改正', correctMeasures: '班前会逐人检查' },
  ],
  close: ['VIOLATION_CLOSE', { closeContent: '考核、教育均已完成' }],
}

export function seedViolations(world: World): void {
  let last = 0
  const idFor = (kind: string) => `${kind}A${String(++last).padStart(30, '0')}`
  const { inspections, days } = fieldworkOf(world)
  const named = ({ id, name }: Person) => ({ personId: id, personName: name })
  const fines: Record<string, number> = { SERIOUS1: 5000, SERIOUS3: 2000, GENERAL: 200 }
  for (const [at, seed] of seeds.entries()) {
    const inspector = byAccount(world, seed.by)
    const director = byAccount(world, seed.at)
    const start = addDays(new Date(world.since), -seed.daysAgo).getTime()
    const plan = days.find(day => day.directorId === director.id)
    const clause = clausesOf(world).find(each => each.description === seed.clause)!
    const visit: Inspection = {
      id: `A7${String(at + 1).padStart(30, '0')}`,
      state: 'COMPLETED',
      planned: true,
      type: seed.type,
      planId: plan?.id,
      date: formatDate(new Date(start)),
      createTime: timeOf(start),
      completeTime: timeOf(start),
      ...named(inspector),
      inspectors: [named(inspector)],
      personGroupId: inspector.organisation?.id,
      personGroupName: inspector.organisation?.name,
      coverGroupId: director.organisation?.id,
      coverGroupName: director.organisation?.pathName,
      coveGroupPath: director.organisation?.path,
      location: plan?.location,
      content: plan?.content,
      ...seed.more?.(world),
    }
    inspections.push(visit)
    const violators = Object.keys(seed.since).map(account => ({
      ...named(byAccount(world, account)),
      deducted: seed.type === 'BY_SELF' ? 0 : clause.score,
      fines: seed.type === 'BY_SELF' ? 0 : fines[String(clause.type)],
    }))
    const found = {
      regulationId: clause.id,
      remark: seed.remark,
      attachmentIds: [`a8${'0'.repeat(30)}`],
      violators,
    }
    const [violation] = recordViolations(world, [found], inspector, visit, idFor)
    visit.violations = [violation]

    Object.values(seed.since).forEach((steps, index) => {
      const violator = violation!.violators[index]!
      const person = world.people.find(each => each.id === violator.personId)!
      const decider = byAccount(world, seed.type === 'BY_SELF' ? 'leader' : 'supervisor')
      let command: Command | undefined
      steps.split(' ').forEach((step, hours) => {
        const now = start + (hours + index + 1) * 3_600_000
        if (forms[step]) {
          const [defineKey, form] = forms[step]
          const deciders = step === 'close' ? [] : [decider]
          command = apply(world, defineKey, violator, { personId: person.id, ...form }, person, deciders, now)
        } else if (step === 'confirm') violator.state = 'CONFIRMED'
        else if (command) {
          end(command, step === 'approve' ? '同意' : '拒绝', now, step === 'reject' ? '现场照片清楚' : '')
          ;(step === 'approve' ? approved : refused)(world, command)
        }
      })
    })
  }
  // As everywhere, the newest stand last.
  inspections.push(...inspections.splice(-seeds.length).sort((a, b) => a.date.localeCompare(b.date)))
}
