/*
 * Builds the fieldwork that the world starts with: plans, their daily records, inspection tasks,
 * and supervisions with their records. Short sketches hold what differs from plan to plan; addPlan
 * fills in the rest and unrolls each sketch into one record per day. Inspections and supervisions
 * are then derived from the days that are there, so they come after all plans. Everything gathers
 * in one shared Fieldwork object, and plans, days and inspections are numbered by the length of
 * its lists, so the order of the sketches decides their ids.
 */
import { addDays, dealZqTime, formatDate, getDateWithPeriod } from '../../src/common/public/dates'
import type { DailyState } from '../../src/common/records'
import { switches } from '../server/switches'
import type { World } from '.'
import { onMap, type Metres } from './city'
import type { Day, Fieldwork, SupervisionPlan, WholePlan } from './fieldwork'
import type { Person } from './people'
import { procedureRisk } from './planChecks'
import type { Row } from './workflow'

/**
 * director and workers are account names, not ids; a Cast turns them into people. What stands in
 * more replaces addPlan's defaults, such as speciality or voltage.
 */
interface Sketch {
  director: string
  workers?: string[]
  work: string
  place: string
  /** In the city. */
  spot: Metres
  risk: number
  /** First and last day, counted from today. */
  from?: number
  /**
   * Without from and to the plan covers just today; from -1 to 2 makes four days.
   */
  to?: number
  /**
   * Applies to today's record alone: earlier days are COMPLETED and later ones NOT_STARTED
   * whatever stands here.
   */
  today?: DailyState
  more?: Row
}

/**
 * Pads to 32 characters in all: idOf('A1', 7) is A1, then 29 zeros and a 7. The same kind and
 * number give the same id every time.
 */
const idOf = (kind: string, number: number) => `${kind}${String(number).padStart(32 - kind.length, '0')}`

/** The digital terminal of a site. */
const edgeBox = (number: number) => ({
  cameraId: `V28${number}`,
  cameraName: `数字终端 ${number} 号`,
  cameraType: '28',
})
/** What the director of a site wears. */
const worn = (number: number, cameraType: '25' | '26') => ({
  cameraId: `X${number}`,
  cameraName: `${cameraType === '25' ? '安全帽' : '红马甲'}终端 ${number} 号`,
  cameraType,
})

/**
 * Order matters. The first sketch supplies the day that addSupervisions picks, and the first day
 * in state WORKING, which comes from the second sketch, is the one whose terminal siteOf fills
 * with helmets and a fence. A sketch added at the end leaves both choices and the ids of those
 * above it alone.
 */
const sketches: Sketch[] = [
  {
    director: 'director',
    workers: ['member', 'worker1', 'worker2'],
    work: '更换跌落式熔断器，装设接地线两组',
    place: '云溪镇 10kV 东线 23 号杆',
    spot: [880, 430],
    risk: 2,
    from: -1,
    to: 2,
    more: { risks: [{ riskId: idOf('R', 1) }, { riskId: idOf('R', 2) }], cameras: [edgeBox(1)] },
  },
  {
    director: 'director',
    workers: ['member', 'worker1'],
    work: '低压接户线消缺',
    place: '云溪镇河口村 1 号台区',
    spot: [-2560, -330],
    risk: 4,
    today: 'WORKING',
    more: {
      workCharacter: '03',
      cameras: [edgeBox(2), worn(1, '25')],
      riskPreventions: '停电、验电后装设接地线\n梯子由专人扶持',
    },
  },
  {
    director: 'director',
    workers: ['worker2'],
    work: '配电变压器增容改造',
    place: '云溪镇工业路 4 号箱变',
    spot: [1480, 1010],
    risk: 3,
    today: 'SUSPEND',
    more: { projectType: '01', projectCode: 'YX-JG-2026-018' },
  },
  { director: 'director', work: '电缆分支箱巡视', place: '云溪镇新城小区', spot: [-760, 1240], risk: 5 },
  {
    director: 'worker3',
    workers: ['worker4'],
    work: '10kV 联络开关检修',
    place: '青峰乡 10kV 峰南线 7 号杆',
    spot: [1720, 2040],
    risk: 3,
    today: 'WORKING',
    to: 1,
    more: { cameras: [worn(2, '26'), worn(5, '25')] },
  },
  {
    director: 'worker4',
    workers: ['worker3'],
    work: '线路通道树障清理',
    place: '青峰乡 10kV 峰北线 31 至 40 号杆',
    spot: [2960, 3180],
    risk: 4,
    today: 'FINISHED',
    more: {
      speciality: '02',
      workType: '0201',
      voltage: '32',
      electricMode: 'NON_ELECTRICITY_RELATED',
      cameras: [{ cameraId: 'B21', cameraName: '布控球 1 号', cameraType: '21' }],
    },
  },
  {
    director: 'worker3',
    workers: ['worker4'],
    work: '环网柜局放检测',
    place: '云溪镇滨江路 2 号环网柜',
    spot: [860, -600],
    risk: 5,
    today: 'COMPLETED',
    more: { speciality: '01', workType: '0102', voltage: '25', electricMode: 'NO_POWER_CUT_WORKING' },
  },
  {
    director: 'worker1',
    workers: ['worker2'],
    work: '主干线绝缘化改造',
    place: '云溪镇 10kV 西线 5 至 12 号杆',
    spot: [-1540, -1120],
    risk: 3,
    more: { dataSource: 'NEWKRD' },
  },
  {
    director: 'outside',
    workers: ['outside'],
    work: '基础开挖与立杆',
    place: '云溪镇 10kV 东线 30 号杆',
    spot: [2180, 260],
    risk: 3,
    to: 3,
    more: { speciality: '08', workType: '0801', workCharacter: '04' },
  },
  {
    director: 'worker5',
    workers: ['worker5'],
    work: '台区低压线路检修',
    place: '青岚镇桥头 2 号台区',
    spot: [5200, -3960],
    risk: 4,
  },
  {
    director: 'member',
    workers: ['worker1'],
    work: '更换低压熔断器熔丝',
    place: '云溪镇河口村 3 号台区',
    spot: [-3280, -760],
    risk: 5,
    more: { workCharacter: '03' },
  },
]

/** After a storm: work all over the town. */
const repairs = (count: number): Sketch[] =>
  Array.from({ length: count }, (_, at) => ({
    director: `worker${3 + (at % 3)}`,
    workers: ['worker4'],
    work: `${at + 1} 号杆倒杆抢修`,
    place: `云溪镇 10kV 南线 ${at + 1} 号杆`,
    spot: [((at * 370) % 4000) - 2000, ((at * 530) % 4200) - 2100],
    risk: 1 + (at % 3),
  }))

/** Dangerous work has its scheme and the record of its site survey. */
export const papersFor = (risk: number): Row =>
  risk < 4 ? { tmopId: [idOf('e1', risk)], surveyRecordId: [idOf('e2', risk)] } : {}

/** The times of the stages that a day has behind it. */
const stagesOf = (state: DailyState, date: string): Row => {
  // Counts the stages passed: FINISHED gives 2, so the start and finish times are set and
  // completeTime stays empty. A state that is not in the table counts as 0 and leaves all three
  // empty.
  const behind = { WORKING: 1, SUSPEND: 1, FINISHED: 2, COMPLETED: 3 }[state as string] ?? 0
  return {
    startTime: behind > 0 ? `${date} 08:12:00` : '',
    finishTime: behind > 1 ? `${date} 10:30:00` : '',
    completeTime: behind > 2 ? `${date} 16:40:00` : '',
  }
}

function wholeState(from: number, to: number, today: DailyState): string {
  // With days still to come, a plan whose work for today is done falls through to WORKING.
  if (today === 'COMPLETED' && to === 0) return 'COMPLETED'
  // One earlier day is enough for WORKING even when today has not started, as in the first sketch
  // with its from of -1.
  return from < 0 || today !== 'NOT_STARTED' ? 'WORKING' : 'NOT_STARTED'
}

interface Cast {
  by: (account: string) => Person
  named: (account: string) => { personId: string; personName: string }
  /** A date, counted from today. */
  dayAt: (offset: number) => string
}

function addPlan(all: Fieldwork, { by, named, dayAt }: Cast, sketch: Sketch): void {
  const { from = 0, to = 0, today = 'NOT_STARTED', workers = [] } = sketch
  const director = by(sketch.director)
  // A director may have no organisation; the group's id, name and path name then come from the
  // team, and groupPath stays undefined.
  const group = director.organisation
  // Goes into the plan and each of its days. more comes last to override the defaults and is
  // cloned so that changes in the world don't reach the sketches, but its nested lists are the
  // same objects in the plan and its days. The plans are counted before this one is added, so the
  // first gets its riskLevel as text and the second as a number.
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
    voltage: '22',
    electricMode: 'POWER_CUT_WORKING',
    // Codes come now as numbers, now as text.
    riskLevel: all.plans.length % 2 ? sketch.risk : String(sketch.risk),
    ...papersFor(sketch.risk),
    ...structuredClone(sketch.more),
  }
  // The members after the spread win over anything a sketch puts in more.
  const plan = {
    ...own,
    id: idOf('A1', all.plans.length + 1),
    periodType: 'WHOLE' as const,
    state: wholeState(from, to, today),
    beginTime: `${dayAt(from)} 00:00:00`,
    endTime: `${dayAt(to)} 23:59:59`,
    workers: workers.map(named),
  } as WholePlan
  all.plans.push(plan)
  const [startingCoordinateX, startingCoordinateY] = onMap(sketch.spot)
  // Both ends are included; a from later than to would leave a plan without days.
  for (let offset = from; offset <= to; offset++) {
    const date = dayAt(offset)
    const state = offset < 0 ? 'COMPLETED' : offset > 0 ? 'NOT_STARTED' : today
    // dailyRisk is the plain number even where riskLevel is text. A day that has not started has
    // no startingLocation but does carry the coordinates. A sketch without workers gives
    // dataIntegrity false, which keeps its days out of openDaysOf.
    all.days.push({
      ...own,
      ...stagesOf(state, date),
      id: idOf('A2', all.days.length + 1),
      parentId: plan.id,
      periodType: 'DAILY',
      state,
      period: dealZqTime(date),
      beginTime: `${date} 00:00:00`,
      endTime: `${date} 23:59:59`,
      dailyRisk: sketch.risk,
      proceduresRiskLevel: procedureRisk(sketch.risk),
      dataIntegrity: workers.length > 0,
      personArray: workers.map(account => ({ id: by(account).id })),
      startingLocation: state === 'NOT_STARTED' ? '' : sketch.place,
      startingCoordinateX,
      startingCoordinateY,
      workers: workers.map(named),
    } as unknown as Day)
  }
}

/** The days from today on that have their team. */
const openDaysOf = (all: Fieldwork, { dayAt }: Cast): Day[] =>
  all.days.filter(day => day.period >= dealZqTime(dayAt(0)) && day.dataIntegrity)

function addInspections(all: Fieldwork, cast: Cast): void {
  // Exactly one of the three accounts makes (at + turn) divisible by 3, so the open days rotate:
  // the first goes to the supervisor, the second to the auditor, the third to the leader, the
  // fourth to the supervisor again.
  for (const [at, day] of openDaysOf(all, cast).entries())
    for (const account of ['supervisor', 'leader', 'auditor'].filter((_, turn) => (at + turn) % 3 === 0))
      all.inspections.push({
        id: idOf('A3', all.inspections.length + 1),
        state: 'NOT_STARTED',
        planned: true,
        type: account === 'supervisor' ? 'BY_SAFETY' : 'BY_SELF',
        planId: day.id,
        date: getDateWithPeriod(day.period),
        inspectors: [cast.named(account)],
      })
}

function addSupervisions(all: Fieldwork, cast: Cast): void {
  const leader = cast.by('leader')
  const cadre = { leaderCadreId: idOf('A4', 1), leaderName: leader.name, leaderPersonId: leader.id }
  // Needs at least one staffed day from today on. Days stand in the order their plans were added,
  // so this is today's day of the first sketch.
  const site = openDaysOf(all, cast)[0]!
  const team = cast.by('director').organisation!
  // One supervision aims at a site, the other at a team, which has no planId and uses the team's
  // name as planName.
  const targets: Row[] = [
    {
      supervisionType: '02',
      planId: site.id,
      planName: site.plaAbstract,
      riskLevel: site.riskLevel,
      workType: site.workType,
    },
    { supervisionType: '01', groupId: team.id, groupName: team.pathName, planName: team.name },
  ]
  // The position sets both id and date: the site's supervision falls on today, the team's on the
  // day after.
  targets.forEach((target, at) => {
    const plan = {
      ...target,
      ...cadre,
      id: idOf('A5', at + 1),
      supervisionDate: `${cast.dayAt(at)} 00:00:00`,
      state: 'VALID',
      creatorName: cast.by('auditor').name,
      leadingDeptName: leader.organisation!.name,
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
}

/** The work that is under way when the world begins. */
export function makeFieldwork({ people, since }: World): Fieldwork {
  // Accounts in the sketches must exist among the people; an unknown one gives undefined here and
  // throws as soon as its id or organisation is read.
  const by = (account: string) => people.find(each => each.account === account)!
  const cast: Cast = {
    by,
    named: account => ({ personId: by(account).id, personName: by(account).name }),
    // Today is the day of the world's since and not of the clock, so the dates don't shift if this
    // runs later.
    dayAt: offset => formatDate(addDays(new Date(since), offset)),
  }
  const all: Fieldwork = { plans: [], days: [], inspections: [], supervisions: [], records: [] }
  // The fixed sketches go first, so their ids don't depend on how many repairs the switch asks
  // for; without a value there are none.
  for (const sketch of [...sketches, ...repairs(switches.works ?? 0)]) addPlan(all, cast, sketch)
  addInspections(all, cast)
  addSupervisions(all, cast)
  return all
}
