/*
 * Takes applications from draft to decision and applies what is approved to the world. The
 * `processes` table gives each kind its deciders and hooks, and the routes for applications and
 * for tasks both reach it through a `defineKey`. State lives in the world's commands:
 * `processInstanceId` marks a submitted one, `endTime` a finished one, and `steps` holds the
 * submission first, then the deciders' tasks. The order is therefore draft, `submit`, then
 * `decide` once per stage until `end` closes the command.
 */
import { refuse, route, type Call, type Json } from '../server/routes'
import type { World } from '../world'
import { fieldworkOf, isOver } from '../world/fieldwork'
import { appoint, checkDeclaration, declarationStages } from '../world/declarations'
import { admitCompany, alterCompany, admitTeam, companyTexts, teamTexts } from '../world/admissions'
import type { Person } from '../world/people'
import { checkAttendance, checkPlan } from '../world/planChecks'
import { enter, outsideTeamsOf } from '../world/teams'
import { assignInspectors, changePlan, namesOf, publish, rewrite } from '../world/publishing'
import { actsFor, approved, checkTimely, refused, violatorOf } from '../world/violations'
import {
  byAccount,
  commandsOf,
  commit,
  draft,
  end,
  openStep,
  passOn,
  personBy,
  timeOf,
  type Command,
  type Row,
  type Stage,
} from '../world/workflow'
import { pageOf } from './people'

/**
 * A hook that isn't given is skipped, so a process with only a title and deciders just records its
 * decision. `check` and `texts` run in `submit`, the others in `decide`, except that `submit` also
 * calls `approved` for a repair.
 */
interface Process {
  title: string
  /** Accounts that decide. */
  deciders: string[]
  /** Refuses what can't be applied for, and what can't be approved yet. */
  check?: (world: World, form: Row) => void
  /**
   * Runs at each stage that is approved, but not for a rejection. It takes the form first, unlike
   * the hooks that start with the world.
   */
  checkApproval?: (form: Row, now: number, command: Command) => void
  /**
   * Runs after the last stage only. In `decide` that is before `end`, so a refusal thrown here
   * leaves the command open.
   */
  approved?: (world: World, command: Command) => void
  /** What the reviewers read besides the form. */
  texts?: (world: World, command: Command) => Row
  /** What a rejection or a withdrawal brings about. */
  refused?: (world: World, command: Command) => void
  /** Refuses a decision that comes too late. */
  checkTimely?: (world: World, command: Command) => void
  /** Who may withdraw it besides its applicant. */
  withdrawnBy?: (world: World, person: Person, command: Command) => boolean
  /** Where it is decided about more than once. */
  stages?: Stage[]
}

/**
 * Shared by the three kinds of plan applications: the plan is checked at submission, attendance
 * only at approval.
 */
const planning = { deciders: ['auditor'], check: checkPlan, checkApproval: checkAttendance }
const byLeader = (title: string): Process => ({ title, deciders: ['leader'] })
const bySupervisor = (title: string): Process => ({ title, deciders: ['supervisor'] })
const ofViolator = (title: string): Process => ({
  ...bySupervisor(title),
  approved,
  refused,
  checkTimely,
  // Whoever `actsFor` accepts for the violator may withdraw too. The two `_LEADER` kinds don't
  // have this hook, so there only the applicant can.
  withdrawnBy: (world, person, command) => actsFor(world, person, violatorOf(world, command)),
})

/** Kinds of processes: who decides, and what an approval brings about. */
export const processes: Record<string, Process> = {
  PLAN_PUBLISH: { ...planning, title: '作业计划审核', approved: publish },
  TIMELY_PLAN_PUBLISH: { ...planning, title: '临时作业审核', approved: publish },
  PLAN_RISKLEVEL_CHANGES: {
    ...planning,
    title: '作业信息变更审核',
    approved(world, { command }) {
      // The plan is looked up at approval because it may have ended since the application was
      // made. A missing plan gets the same refusal as an ended one, and the command then stays
      // open for a rejection or a withdrawal.
      const whole = fieldworkOf(world).plans.find(plan => plan.id === command.planId)
      if (!whole || isOver(whole)) refuse(400, '该作业已结束，不能变更')
      changePlan(world, whole, command)
      assignInspectors(world, whole, command.inspectors)
    },
  },
  OUT_COMPANY_PERMIT: { ...byLeader('承包商准入'), texts: companyTexts, approved: admitCompany },
  OUT_TEAM_PERMIT: { ...byLeader('外包队伍准入'), texts: teamTexts, approved: admitTeam },
  OUT_WORKER_PERMIT: {
    title: '外协人员准入',
    deciders: ['leader'],
    approved(world, { command }) {
      const person = personBy(world, String(command.personId))
      const { job, manager, groupId } = command
      // The team is resolved before the person is tested, so an unknown team refuses the approval,
      // while an unknown person is passed over.
      const team = outsideTeamsOf(world).find(each => each.id === command.teamId) ?? refuse(404, '队伍不存在')
      if (person) enter(person, team, { job, manager, groupId })
    },
  },
  VIOLATION_APPEAL: ofViolator('违章申诉'),
  VIOLATION_CORRECT: ofViolator('违章整改'),
  VIOLATION_CLOSE: ofViolator('违章闭环'),
  VIOLATION_APPEAL_LEADER: bySupervisor('总部违章申诉'),
  VIOLATION_CORRECT_LEADER: bySupervisor('总部违章整改'),
  TICKET_SIGN: { title: '工作票签发', deciders: ['auditor'] },
  MAIN_WORKER_CREATE: byLeader('人员调动'),
  MAIN_ORGANIZATION_CREATE: byLeader('临时机构新增'),
  MAIN_ORGANIZATION_DEFER: byLeader('临时机构延期'),
  COMPANY_ALTER: { ...byLeader('承包商信息变更'), approved: alterCompany },
  TEAM_ALTER: byLeader('队伍信息变更'),
  PERSON_ALTER: byLeader('人员信息变更'),
  PERSON_TCTP_DECLARE: {
    ...byLeader('三种人申报'),
    stages: declarationStages,
    checkApproval: checkDeclaration,
    approved: appoint,
  },
}
/**
 * Callers may pass a key straight from the query: a missing one becomes '' and is refused with 404
 * like an unknown one.
 */
const processOf = (defineKey = ''): Process => processes[defineKey] ?? refuse(404, `流程 ${defineKey} 不存在`)

export const decidersOf = (world: World, defineKey: string): Person[] =>
  processOf(defineKey).deciders.map(account => byAccount(world, account))

/** What concerns work is decided on one server, what concerns people and companies on the other. */
const serverOf = (defineKey: string) =>
  /PLAN|TICKET|^VIOLATION_(APPEAL|CORRECT|CLOSE)$/.test(defineKey) ? 'quv-pla' : 'quv-otp'

// --- commands ------------------------------------------------------------------------------------------------------

function commandOf({ world, query }: Call): Command {
  // The server finds a change under the key of plan publishing too.
  return commandsOf(world).find(each => each.id === query.commandId) ?? refuse(404, '申请不存在')
}
/** Only who applied and who decides may touch an application. */
function ownCommandOf(call: Call): Command {
  const command = commandOf(call)
  const { id } = call.person
  // Steps already done count too, so someone who decided an earlier stage keeps access.
  const decides = command.steps.some(step => step.deciders.includes(id))
  if (command.startedBy !== id && !decides) refuse(403, '您不能修改该申请')
  return command
}
/**
 * The end is tested first because a finished command still has its `processInstanceId`. Rejected
 * and withdrawn ones both become REVOKED, since only the outcome 同意 counts as completed.
 */
function stateOf({ endTime, outcome, processInstanceId }: Command): string {
  if (endTime) return outcome === '同意' ? 'COMPLETED' : 'REVOKED'
  return processInstanceId ? 'COMMITTED' : 'DRAFT'
}
const shown = (command: Command): Json => {
  const { id, command: applied, viewMap, createTime, processInstanceId } = command
  return {
    id,
    command: applied,
    viewMap,
    createTime,
    processInstanceId,
    state: stateOf(command),
    commitTime: command.steps[0]?.endTime,
    confirmTime: command.endTime,
    targetId: viewMap.violationId,
  }
}

/** Submits what was drafted. A repair can't wait for an auditor. */
export function submit(world: World, command: Command, now: number): void {
  // A second submission is refused here, before it could commit the command again.
  if (command.processInstanceId) refuse(400, '该申请已提交')
  const { check, title, stages, texts } = processOf(command.defineKey)
  // Comes before the first change to the command, so what is refused remains a draft that can be
  // corrected and submitted again.
  check?.(world, command.command)
  Object.assign(command.viewMap, texts?.(world, command))
  // A process without stages gets a single step named after its title. With stages, `decide` later
  // finds its place by the `activityId` given here.
  const first = stages?.[0] ?? { activityId: 'userTask2', activityName: title }
  commit(command, decidersOf(world, command.defineKey), now, first)
  const { rushRepair, workCharacter } = command.command
  // Both tests are strict about the form's values: `rushRepair` must be the boolean true, and a
  // `workCharacter` of '05' passes while the number 5 becomes '5' and doesn't.
  const isRepair =
    command.defineKey === 'PLAN_PUBLISH' && rushRepair === true && String(workCharacter) === '05'
  if (!isRepair) return
  // The repair is ended right after it was committed, and `checkApproval` is left out, so
  // attendance isn't checked for it.
  end(command, '同意', now, '抢修作业自动通过')
  processOf(command.defineKey).approved?.(world, command)
}

const base = (server: string) => `/${server}/commons/process_defines/defineKey`
for (const server of ['quv-pla', 'quv-otp']) {
  // Registers every route below once per server. The same path thus exists under both prefixes,
  // and the key in the query settles which of them answers.
  const serve: typeof route = (method, path, answer) =>
    route(method, path, call => {
      const { defineKey = '' } = call.query
      // VIOLATION_APPEAL is served by quv-pla, but VIOLATION_APPEAL_LEADER by quv-otp, as the
      // pattern has to end after APPEAL. Asked on the wrong server, a known key looks just like an
      // unknown one.
      if (serverOf(defineKey) !== server) refuse(404, `流程 ${defineKey} 不存在`)
      return answer(call)
    })
  serve('POST', base(server), ({ world, query, body, person, now }) => {
    // Called only for its refusal: no draft is made under an unknown key, and `defineKey` is
    // certain to be given in the next line.
    processOf(query.defineKey)
    return shown(draft(world, query.defineKey!, body, namesOf(world, body), person.id, now))
  })
  serve('POST', `${base(server)}/commands/commandId/_state/_committed`, call => {
    const command = ownCommandOf(call)
    submit(call.world, command, call.now)
    return { ...shown(command), success: true, message: '提交成功' }
  })
  serve('GET', `${base(server)}/commands/commandId`, call => {
    const command = commandOf(call)
    // Until the command ends, `valid` is its empty `endTime` rather than false.
    return { ...shown(command), valid: command.endTime && command.outcome === '同意' }
  })
  serve('POST', `${base(server)}/commands/commandId`, call => {
    const command = ownCommandOf(call)
    // A submitted command can still be changed, by its deciders as well, until it has ended. The
    // hooks of `decide` read the form as it is then.
    if (command.endTime) refuse(400, '该申请已结束，不能修改')
    // Must come before `namesOf`, which takes the names from the form as rewritten; the other way
    // round `viewMap` would keep the old ones.
    rewrite(command.command, call.body)
    Object.assign(command.viewMap, namesOf(call.world, command.command))
    return { ...shown(command), success: true, message: '保存成功' }
  })
  serve('POST', `${base(server)}/commands/_batch/_get`, ({ world, body }) => {
    // Works for a list of ids as well as for an object that has them as values. The reply follows
    // the order of the world's commands, and unknown ids are left out.
    const ids = Object.values(body)
    return commandsOf(world)
      .filter(command => ids.includes(command.id))
      .map(shown)
  })
}

// --- tasks ---------------------------------------------------------------------------------------------------------

/** The tasks that wait for a person, or that the person has done. */
export const tasksOf = (world: World, who: Person, finished: boolean) =>
  commandsOf(world).flatMap(command =>
    command.steps
      .slice(1)
      .filter(step => step.deciders.includes(who.id) && !!step.endTime === finished)
      .map(step => ({ command, step })),
  )

/**
 * Without an operation this yields an empty value, and spreading that adds no field to the row.
 */
const withOperation = (operation?: string) => operation && { taskLocalVariables: { operation } }

route('POST', '/common-activiti/activiti/task/page', ({ world, body }) => {
  const { userId, requestType, procDefKey, procDefKeyList, page, size } = body as Row
  // Dates are compared as text, so the defaults leave the range open: '' sorts before everything,
  // and '9' after any year that begins with 1 or 2.
  const { afterDate = '', beforeDate = '9' } = body as Record<string, string>
  const who = personBy(world, String(userId)) ?? refuse(400, '用户不存在')
  const applied = requestType === 'ALL_APPLY'
  // A person's own applications give one row each, with the latest step, and drafts are left out.
  // Tasks give one row per step, so a command decided twice by the same person appears twice.
  const found = applied
    ? commandsOf(world)
        .filter(command => command.startedBy === who.id && command.processInstanceId)
        .map(command => ({ command, step: command.steps.at(-1)! }))
    : tasksOf(world, who, requestType === 'HAVE_FINISHED')
  // Accepts one key, a list or both. With '' and ['TEAM_ALTER'] only TEAM_ALTER is left; with
  // neither the list is empty and every kind is shown.
  const wanted = [procDefKey, procDefKeyList].flat().filter(Boolean)
  const rows = found
    .filter(
      ({ command }) =>
        (!wanted.length || wanted.includes(command.defineKey)) &&
        command.createTime >= afterDate &&
        command.createTime <= beforeDate,
    )
    .sort((a, b) => b.step.startTime.localeCompare(a.step.startTime))
  const shownRows = pageOf(rows, { page: String(page), size: String(size) })
  return {
    ...shownRows,
    items: shownRows.items.map(({ command, step }) => {
      const starter = personBy(world, command.startedBy)
      // `endTime` is the end of the whole application, `myTaskEndTime` that of this step. For own
      // applications the outcome stands where tasks have the operation.
      return {
        user: { id: starter?.id, name: starter?.name, photoId: starter?.photoId },
        procDefKey: command.defineKey,
        procInstId: command.processInstanceId,
        businessKey: command.id,
        taskId: step.taskId,
        activityId: step.activityId,
        taskDefKey: step.activityId,
        startTime: step.startTime,
        endTime: command.endTime,
        myTaskEndTime: step.endTime,
        startUserId: command.startedBy,
        ...withOperation(applied ? command.outcome : step.operation),
      }
    }),
  }
})

/**
 * Operation 1 approves, 8 rejects and 4 withdraws. For a withdrawal `taskId` holds the id of the
 * process instance, otherwise that of a step; the first step is skipped because it is no task.
 */
function decide(call: Call, taskId: string, operation: number, msg: string): string {
  const { world, person, now } = call
  const command = commandsOf(world).find(each =>
    operation === 4
      ? each.processInstanceId === taskId
      : each.steps.slice(1).some(step => step.taskId === taskId),
  )
  if (!command) return refuse(404, '任务不存在')
  const step = openStep(command)
  if (command.endTime || !step) return refuse(400, '该任务已处理')
  const process = processOf(command.defineKey)
  if (operation === 4) {
    const may = command.startedBy === person.id || process.withdrawnBy?.(world, person, command)
    if (!may) refuse(403, '只能撤回自己的申请')
    // A withdrawal ends the command before `refused` runs, whereas a rejection calls `refused`
    // first. It also skips `checkTimely`.
    end(command, '撤销', now)
    process.refused?.(world, command)
    return '撤销成功'
  }
  if (!step.deciders.includes(person.id)) refuse(403, '您不能处理该任务')
  if (operation !== 1 && operation !== 8) refuse(400, '不支持的操作')
  process.checkTimely?.(world, command)
  if (operation === 8) process.refused?.(world, command)
  else {
    const { checkApproval, approved, stages = [] } = process
    checkApproval?.(command.command, now, command)
    // With two stages, approving the first gives index 0 and so `stages[1]`; approving the second
    // gives `stages[2]`, which is undefined. Without stages `findIndex` returns -1, and
    // `stages[0]` of the empty list is undefined too, so the approval is final.
    const next = stages[stages.findIndex(stage => stage.activityId === step.activityId) + 1]
    if (next) {
      // The command stays open for the next stage, and `approved` has to wait for the last one.
      passOn(command, next, now, msg)
      return '审批通过'
    }
    approved?.(world, command)
  }
  end(command, operation === 1 ? '同意' : '拒绝', now, msg)
  return operation === 1 ? '审批通过' : '已驳回'
}
route('POST', '/common-activiti/activiti/task/operationTask', call => {
  const {
    taskIdList = [],
    operation,
    condition,
  } = call.body as {
    taskIdList?: string[]
    operation?: number
    condition?: { msg?: string }
  }
  if (!taskIdList.length) refuse(400, '缺少任务')
  // Tasks are decided in the order given, and only the last message is returned. A refusal stops
  // the rest, but decisions already made stay.
  return taskIdList.map(taskId => decide(call, taskId, Number(operation), condition?.msg ?? '')).at(-1)
})

route('GET', '/common-activiti/activiti/task/historicQuery/processInstanceId', ({ world, query }) => {
  const command = commandsOf(world).find(each => each.processInstanceId === query.processInstanceId)
  if (!command) return { activityInfos: [], taskInfos: [] }
  // An unknown id keeps its place with an undefined name, so the list matches the deciders one to
  // one.
  const people = (ids: string[]) =>
    ids.map(id => personBy(world, id)).map(each => ({ name: each?.name, photoId: each?.photoId }))
  const last = { activityId: 'end', activityType: 'endEvent', activityName: '结束', users: [] }
  return {
    activityInfos: [
      ...command.steps.map(step => ({
        ...step,
        activityType: 'userTask',
        assignee: step.deciders[0],
        users: people(step.deciders),
      })),
      ...(command.endTime ? [{ ...last, endTime: command.endTime }] : []),
    ],
    taskInfos: command.steps.map(({ taskId, operation, msg }) => ({
      id: taskId,
      variableMap: { operation, msg },
    })),
  }
})

/** What happened to a plan, for its log. */
export const note = ({ world, person, now }: Call, planId: string, name: string, message = ''): void =>
  void world
    .part('log', () => [] as Row[])
    .push({ planId, name, message, userId: person.userId, createTime: timeOf(now) })
