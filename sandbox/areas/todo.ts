import { flatCommand } from '../../src/common/commands'
import { dealZqTime, formatDate } from '../../src/common/public/dates'
import { route, type Call } from '../server/routes'
import type { World } from '../world'
import { fieldworkOf, withoutWorkers } from '../world/fieldwork'
import type { Person } from '../world/people'
import { ticketsOf } from '../world/tickets'
import { commandsOf, personBy, type Command, type Row } from '../world/workflow'
import { pageOf } from './people'
import { processes, tasksOf } from './workflow'

const item = (command: Command, taskId: string): Row => ({
  ...flatCommand({ ...command }),
  steps: undefined,
  // A change is told apart from the record that it changes.
  ...(command.defineKey === 'PERSON_ALTER' && { command: command.command }),
  groupName: command.viewMap.declareGroupName ?? command.command.groupName,
  $type: command.defineKey,
  $title: processes[command.defineKey]?.title,
  taskId,
  activityId: command.steps.find(step => step.taskId === taskId && !step.endTime)?.activityId,
})

/** Inspections and supervisions that wait for a person today, or that the person has filed. */
function visitsOf(world: World, who: Person, now: number, filed: boolean): Row[] {
  const { days, inspections, records, supervisions } = fieldworkOf(world)
  const date = formatDate(new Date(now))
  const assigned = inspections.filter(
    each =>
      each.planned &&
      each.state === (filed ? 'COMPLETED' : 'NOT_STARTED') &&
      (filed || each.date === date) &&
      each.inspectors.some(inspector => inspector.personId === who.id),
  )
  return [
    ...assigned.map(inspection => {
      const day = days.find(each => each.id === inspection.planId)
      return {
        ...inspection,
        location: day?.location,
        riskLevel: day?.riskLevel,
        state: day?.state,
        inspectionState: inspection.state,
        $type: 'INSPECTION_PLAN_QUERY',
        $title: '检查计划',
      }
    }),
    ...records.flatMap(record => {
      const plan = supervisions.find(each => each.id === record.supervisionId)
      if (plan?.leaderPersonId !== who.id || record.state !== (filed ? 1 : 2)) return []
      return {
        ...plan,
        id: record.id,
        recordId: record.id,
        supervisionId: plan.id,
        leaderCardId: plan.leaderCadreId,
        name: plan.leaderName,
        $type: 'SUPERVISION_RECORD_QUERY',
        $title: '领导督导',
      }
    }),
  ]
}

/** Work that waits without a process: days to carry out, visits, grounding wires, tools. */
function workOf(world: World, who: Person, now: number): Row[] {
  const { days } = fieldworkOf(world)
  const date = formatDate(new Date(now))
  const period = dealZqTime(date)
  const own = days.filter(
    day =>
      day.period === period &&
      day.directorId === who.id &&
      day.dataSource === 'QUV' &&
      !['COMPLETED', 'PAUSED', 'REVOKED'].includes(day.state),
  )
  const ticket = ticketsOf(world).find(each => each.groundwireCount)
  return [
    ...own.map(day => ({
      ...withoutWorkers(day),
      $type: 'GROUP_CONTROL_PLAN_QUERY',
      $title: '班组管控',
    })),
    ...visitsOf(world, who, now, false),
    ...(who.account === 'director'
      ? [
          {
            ...ticket,
            id: 'DX1',
            ticketId: ticket?.id,
            voltage: '10kV',
            groundwireCount: 2,
            $type: 'PLA_GROUND_WIRE',
            $title: '接地线领用',
          },
          {
            $type: 'WMQ_TODO',
            $title: '工器具待办',
            id: 'WMQ1',
            typeName: '安全工器具到期送检',
            groupName: who.organisation?.name,
            pageUrl: '/pages/into/wmq/need/need?type=1',
          },
        ]
      : []),
  ]
}

const lists: Record<string, (call: Call, who: Person) => Row[]> = {
  agent: ({ world, now }, who) => [
    ...tasksOf(world, who, false).map(({ command, step }) => item(command, step.taskId)),
    ...workOf(world, who, now),
  ],
  finished: ({ world, now }, who) => [
    ...tasksOf(world, who, true).map(({ command, step }) => item(command, step.taskId)),
    ...visitsOf(world, who, now, true),
  ],
  rejected: ({ world }, who) =>
    commandsOf(world)
      .filter(command => command.startedBy === who.id && command.outcome === '拒绝')
      .map(command => item(command, command.steps.at(-1)!.taskId)),
}

for (const [name, list] of Object.entries(lists))
  route('GET', `/quv-app/2.0/todo/${name}/*`, call => {
    const who = personBy(call.world, call.path.split('/').pop() ?? '') ?? call.person
    return pageOf(list(call, who), { size: '20', ...call.query }).items
  })
