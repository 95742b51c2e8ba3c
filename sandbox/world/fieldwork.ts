import { addDays, formatDate } from '../../src/common/public/dates'
import type { DailyState } from '../../src/common/records'
import type { World } from '.'
import type { Person } from './people'

type Row = Record<string, unknown>

/** A work plan of several days; its days are records of their own. */
export interface WholePlan extends Row {
  id: string
  periodType: 'WHOLE'
  state: string
  directorId: string
  beginTime: string
  endTime: string
  workers: { personId: string; personName: string }[]
}
export interface Day extends Row {
  id: string
  parentId: string
  periodType: 'DAILY'
  state: DailyState
  /** "yyyyMMdd" */
  period: string
  directorId: string
  dataIntegrity: boolean
  /** Each member's own files. */
  workers: (Row & { personId: string; personName: string })[]
}
export interface Inspection extends Row {
  id: string
  state: 'NOT_STARTED' | 'COMPLETED'
  planId?: string
  /** "yyyy-MM-dd" */
  date: string
  inspectors: { personId: string; personName: string }[]
}
export interface SupervisionPlan extends Row {
  id: string
  leaderCadreId: string
  supervisionType: '01' | '02'
  supervisionDate: string
}
export interface SupervisionRecord extends Row {
  id: string
  supervisionId?: string
  /** 2 waits, 1 is filed. */
  state: 1 | 2
}

export interface Fieldwork {
  plans: WholePlan[]
  days: Day[]
  inspections: Inspection[]
  supervisions: SupervisionPlan[]
  records: SupervisionRecord[]
}

/** Nothing more can happen to a plan that was finished or cancelled. */
export const isOver = ({ state }: WholePlan): boolean => ['COMPLETED', 'REVOKED'].includes(state)

/** How dangerous the steps of a day with this level are. */
export const procedureRisk = (level: unknown): string => (Number(level) <= 3 ? '01' : '03')

interface Sketch {
  director: string
  workers?: string[]
  work: string
  place: string
  risk: number
  /** First and last day, counted from today. */
  from?: number
  to?: number
  today?: DailyState
  more?: Row
}

const sketches: Sketch[] = [
  {
    director: 'director',
    workers: ['member', 'worker1', 'worker2'],
    work: '更换跌落式熔断器，装设接地线两组',
    place: '云溪镇 10kV 东线 23 号杆',
    risk: 2,
    from: -1,
    to: 2,
  },
  {
    director: 'director',
    workers: ['member', 'worker1'],
    work: '低压接户线消缺',
    place: '云溪镇河口村 1 号台区',
    risk: 4,
    today: 'WORKING',
    more: { workCharacter: '03' },
  },
  {
    director: 'director',
    workers: ['worker2'],
    work: '配电变压器增容改造',
    place: '云溪镇工业路 4 号箱变',
    risk: 3,
    today: 'SUSPEND',
    more: { projectType: '01', projectCode: 'YX-JG-2026-018' },
  },
  { director: 'director', work: '电缆分支箱巡视', place: '云溪镇新城小区', risk: 5 },
  {
    director: 'worker3',
    workers: ['worker4'],
    work: '10kV 联络开关检修',
    place: '青峰乡 10kV 峰南线 7 号杆',
    risk: 3,
    today: 'WORKING',
    to: 1,
  },
  {
    director: 'worker4',
    workers: ['worker3'],
    work: '线路通道树障清理',
    place: '青峰乡 10kV 峰北线 31 至 40 号杆',
    risk: 4,
    today: 'FINISHED',
  },
  {
    director: 'worker3',
    workers: ['worker4'],
    work: '环网柜局放检测',
    place: '云溪镇滨江路 2 号环网柜',
    risk: 5,
    today: 'COMPLETED',
  },
  {
    director: 'worker1',
    workers: ['worker2'],
    work: '主干线绝缘化改造',
    place: '云溪镇 10kV 西线 5 至 12 号杆',
    risk: 3,
    more: { dataSource: 'NEWKRD' },
  },
  {
    director: 'outside',
    workers: ['outside'],
    work: '基础开挖与立杆',
    place: '云溪镇 10kV 东线 30 号杆',
    risk: 3,
    to: 3,
    more: { workCharacter: '04' },
  },
  {
    director: 'worker5',
    workers: ['worker5'],
    work: '台区低压线路检修',
    place: '青岚镇桥头 2 号台区',
    risk: 4,
  },
  {
    director: 'member',
    workers: ['worker1'],
    work: '更换低压熔断器熔丝',
    place: '云溪镇河口村 3 号台区',
    risk: 5,
    more: { workCharacter: '03' },
  },
]

const idOf = (kind: string, number: number) => `${kind}${String(number).padStart(32 - kind.length, '0')}`

/** Dangerous work has its scheme and the record of its site survey. */
export const papersFor = (risk: number): Row =>
  risk < 4 ? { tmopId: [idOf('e1', risk)], surveyRecordId: [idOf('e2', risk)] } : {}

/** The times of the stages that a day has behind it. */
const stagesOf = (state: DailyState, date: string): Row => {
  const behind = { WORKING: 1, SUSPEND: 1, FINISHED: 2, COMPLETED: 3 }[state as string] ?? 0
  return {
    startTime: behind > 0 ? `${date} 08:12:00` : '',
    finishTime: behind > 1 ? `${date} 10:30:00` : '',
    completeTime: behind > 2 ? `${date} 16:40:00` : '',
  }
}

function wholeState(from: number, to: number, today: DailyState): string {
  if (today === 'COMPLETED' && to === 0) return 'COMPLETED'
  return from < 0 || today !== 'NOT_STARTED' ? 'WORKING' : 'NOT_STARTED'
}

export function makeFieldwork({ people, since }: Pick<World, 'people' | 'since'>): Fieldwork {
  const now = new Date(since)
  const dayAt = (offset: number) => formatDate(addDays(now, offset))
  const by = (account: string): Person => people.find(each => each.account === account)!
  const named = (account: string) => ({ personId: by(account).id, personName: by(account).name })

  const all: Fieldwork = { plans: [], days: [], inspections: [], supervisions: [], records: [] }
  sketches.forEach((sketch, at) => {
    const { from = 0, to = 0, today = 'NOT_STARTED', workers = [] } = sketch
    const director = by(sketch.director)
    const group = director.organisation
    const own: Row = {
      dataSource: 'QUV',
      location: sketch.place,
      content: sketch.work,
      plaAbstract: sketch.work,
      directorId: director.id,
      directorName: director.name,
      creatorId: director.id,
      groupId: group?.id ?? director.team?.id,
      groupName: group?.name ?? director.team?.name,
      groupPath: group?.path,
      groupPathName: group?.pathName ?? director.team?.companyName,
      speciality: '03',
      workType: '0301',
      workCharacter: '01',
      gridRiskLevel: '09',
      voltage: '02',
      electricMode: 'POWER_CUT_WORKING',
      // Codes come now as numbers, now as text.
      riskLevel: at % 2 ? sketch.risk : String(sketch.risk),
      ...papersFor(sketch.risk),
      ...sketch.more,
    }
    const plan = {
      ...own,
      id: idOf('A1', at + 1),
      periodType: 'WHOLE' as const,
      state: wholeState(from, to, today),
      beginTime: `${dayAt(from)} 00:00:00`,
      endTime: `${dayAt(to)} 23:59:59`,
      workers: workers.map(named),
    } as WholePlan
    all.plans.push(plan)
    for (let offset = from; offset <= to; offset++) {
      const date = dayAt(offset)
      const state = offset < 0 ? 'COMPLETED' : offset > 0 ? 'NOT_STARTED' : today
      all.days.push({
        ...own,
        ...stagesOf(state, date),
        id: idOf('A2', all.days.length + 1),
        parentId: plan.id,
        parentState: plan.state,
        periodType: 'DAILY',
        state,
        period: date.replaceAll('-', ''),
        beginTime: `${date} 00:00:00`,
        endTime: `${date} 23:59:59`,
        dailyRisk: sketch.risk,
        dayRiskLevel: sketch.risk,
        proceduresRiskLevel: procedureRisk(sketch.risk),
        dataIntegrity: workers.length > 0,
        personArray: workers.map(account => ({ id: by(account).id })),
        startingLocation: state === 'NOT_STARTED' ? '' : sketch.place,
        startingCoordinateX: state === 'NOT_STARTED' ? '' : director.position[0],
        startingCoordinateY: state === 'NOT_STARTED' ? '' : director.position[1],
        workers: workers.map(named),
      } as unknown as Day)
    }
  })

  const openDays = all.days.filter(day => day.period >= dayAt(0).replaceAll('-', '') && day.dataIntegrity)
  for (const [at, day] of openDays.entries())
    for (const account of ['supervisor', 'leader', 'auditor'].filter((_, turn) => (at + turn) % 3 === 0))
      all.inspections.push({
        id: idOf('A3', all.inspections.length + 1),
        state: 'NOT_STARTED',
        planned: true,
        planId: day.id,
        date: `${day.period.slice(0, 4)}-${day.period.slice(4, 6)}-${day.period.slice(6)}`,
        inspectors: [named(account)],
      })

  const leader = by('leader')
  const cadre = { leaderCadreId: idOf('A4', 1), leaderName: leader.name, leaderPersonId: leader.id }
  const site = openDays[0]!
  const team = by('director').organisation!
  const targets: Row[] = [
    { supervisionType: '02', planId: site.id, planName: site.plaAbstract, riskLevel: site.riskLevel },
    { supervisionType: '01', groupId: team.id, groupName: team.pathName, planName: team.name },
  ]
  targets.forEach((target, at) => {
    const plan = {
      ...target,
      ...cadre,
      id: idOf('A5', at + 1),
      supervisionDate: `${dayAt(at)} 00:00:00`,
      state: 'VALID',
      organizationPath: leader.organisation!.path,
    } as unknown as SupervisionPlan
    all.supervisions.push(plan)
    all.records.push({
      id: idOf('A6', at + 1),
      supervisionId: plan.id,
      leaderCardId: cadre.leaderCadreId,
      supervisionType: plan.supervisionType,
      type: '01',
      state: 2,
    })
  })
  return all
}

export const fieldworkOf = (world: World): Fieldwork => world.part('fieldwork', () => makeFieldwork(world))
