/*
 * Registers models for counting plans and days. Each model says which records it reads, wraps them
 * as Work, and lists functions over that Work: fields that read a value, sums that give one number
 * per record, and rates that name two sums. The first model counts days, and the others spread it
 * and replace only the parts that differ, so a change to it reaches every part that they keep.
 * Registration happens on import, while the records are read anew for each call.
 */
import type { Call } from '../server/routes'
import { wordsOf } from '../world/dictionaries'
import { fieldworkOf, sizeOf, teamOf, wholeOf, type Day, type WholePlan } from '../world/fieldwork'
import { fitsWires } from '../world/groundWires'
import { workplaceOf } from '../world/teams'
import { hasTerminal, needsTerminal } from '../world/terminals'
import type { Row } from '../world/workflow'
import { addModel, isWithin, type Field, type Model } from './statistics'

/** A plan or a day, with the organisation that it counts for. */
interface Work extends Row {
  /**
   * State, times and team are read from here, while terminals are looked up on `whole`, so all
   * days of one plan agree about their terminals.
   */
  plan: WholePlan | Day
  whole: WholePlan
  place: string
}
const workIn = (list: 'days' | 'plans') => (call: Call) =>
  fieldworkOf(call.world)[list].map((plan): Work => ({
    plan,
    whole: wholeOf(call.world, plan.id),
    place: workplaceOf(call.world, plan),
  }))

export const yesNo = { true: '是', false: '否' }
/** Plans know one speciality for both of these. */
export const specialityWords = () => ({ ...wordsOf('Speciality'), '06': '信息', '18': '通信' })

const own =
  (name: string) =>
  ({ plan }: Work) =>
    plan[name]
/**
 * A missing property becomes false, for which `yesNo` has a word; `own` would pass undefined on.
 */
const flag =
  (name: string) =>
  ({ plan }: Work) =>
    !!plan[name]
/**
 * Each entry holds a heading, a reader and, where there is one, either a name such as 'datetime'
 * or a table that turns the value into words.
 */
const fields: Record<string, Field<Work>> = {
  ID: ['', own('id')],
  CONTENT: ['工作内容', own('content'), 'text'],
  LOCATION: ['工作地点', own('location'), 'text'],
  GROUP_PATH_NAME: ['作业实施（施工）单位', own('groupPathName')],
  DIRECTOR_NAME: ['负责人', own('directorName')],
  SPECIALITY: ['专业', own('speciality'), specialityWords()],
  WORK_TYPE: ['作业类型', own('workType'), 'WorkType'],
  WORK_CHARACTER: ['工作性质', own('workCharacter'), 'WorkCharacter'],
  STATE: ['状态', own('state'), 'DailyAllPlanState'],
  RISK_LEVEL: ['风险等级', own('riskLevel'), 'RiskLevel'],
  BEGIN_TIME: ['计划开始时间', own('beginTime'), 'datetime'],
  END_TIME: ['计划结束时间', own('endTime'), 'datetime'],
  IS_RUSH_REPAIR: ['是否抢修计划', flag('rushRepair'), yesNo],
  IS_TEMPORARY: ['是否临时计划', flag('temporary'), yesNo],
  VOLTAGE: ['电压等级', own('voltage'), 'Voltage'],
  ELECTRIC_MODE: ['停电类型', own('electricMode'), 'WorkElectricMode'],
  DATA_SOURCE: ['数据来源', own('dataSource'), 'PlanDataSource'],
  WORKER_COUNT_TYPE: ['', ({ plan }) => sizeOf(plan), { WCT10: '10人及以上', WCT3: '3-9人', WCT1: '1-2人' }],
  HAS_WEEKLY_PLAN: ['', flag('weekly'), yesNo],
  OTHER_EXTERNAL_PLAN: ['', flag('otherExternal'), yesNo],
  RELOCATION: ['', flag('relocation'), yesNo],
  HAVE_CAMERA_COUNT: ['', ({ whole }) => hasTerminal(whole), yesNo],
  NEED_CAMERA_COUNT: ['', ({ whole }) => needsTerminal(whole), yesNo],
  NOT_CAMERA_COUNT: ['', ({ whole }) => needsTerminal(whole) && !hasTerminal(whole), yesNo],
}
const filters = ['STATE', 'SPECIALITY', 'RISK_LEVEL', 'ELECTRIC_MODE', 'VOLTAGE']

/**
 * Turns a yes or no into 1 or 0, so that adding up counts the records that fit.
 */
const when = (fits: (work: Work) => boolean) => (work: Work) => Number(fits(work))
const seenBy = (type?: string) => when(({ whole }) => hasTerminal(whole, type))
const work: Model<Work> = {
  records: workIn('days'),
  place: ({ place }) => place,
  fields: { ...fields, PERIOD: ['', own('period'), 'date'] },
  filters,
  sums: {
    // The records are days here, so a plan with three days in the list adds 3. For each record
    // COUNT_OF_HAVECAMERA and COUNT_OF_NOTCAMERA add up to COUNT_OF_NEEDCAMERA.
    COUNT: () => 1,
    WORKER_COUNT: ({ plan }) => teamOf(plan),
    COUNT_OF_CAMERA: seenBy(),
    COUNT_OF_HELMET: seenBy('25'),
    COUNT_OF_BALL: seenBy('21'),
    COUNT_OF_FC: seenBy('55'),
    COUNT_OF_DT: seenBy('28'),
    COUNT_OF_NEEDCAMERA: when(({ whole }) => needsTerminal(whole)),
    COUNT_OF_HAVECAMERA: when(({ whole }) => needsTerminal(whole) && hasTerminal(whole)),
    COUNT_OF_NOTCAMERA: when(({ whole }) => needsTerminal(whole) && !hasTerminal(whole)),
    // Gives 1 however many planned inspections name this id, so it counts records and not
    // inspections.
    COUNT_OF_PLANNED_INSPECTION: ({ plan }, { world }) =>
      Number(fieldworkOf(world).inspections.some(each => each.planned && each.planId === plan.id)),
  },
  rates: { RATE_OF_CAMERA: ['COUNT_OF_CAMERA', 'COUNT'] },
}
addModel('PLA_PLAN', work)

/** Whole plans are found by the days that they cover: begun by one time, and not over at another. */
addModel('PLA_PLAN_WHOLE', {
  ...work,
  records: workIn('plans'),
  fields: { ...fields, STATE: ['状态', own('state'), 'WholePlanState'] },
  conditions: {
    // Together with END_TIME this finds overlap, not containment: work from day 3 to day 9 fits a
    // latest begin of 6 and an earliest end of 5. Strings are compared, so both sides need the
    // same notation with the year first.
    BEGIN_TIME: ({ plan }, latest) => String(plan.beginTime) <= latest,
    END_TIME: ({ plan }, earliest) => String(plan.endTime) >= earliest,
    TIME: ({ plan }, asked, { now }) => isWithin(asked, now, plan.beginTime, plan.endTime),
  },
})

// --- ground wires ----------------------------------------------------------------------------------------------------

const wires = (modes: Record<string, string | [mode: string, state: string]>): Model<Work> => ({
  ...work,
  sums: Object.fromEntries(
    Object.entries(modes).map(([name, given]) => {
      // A lone mode becomes a list of one and leaves `state` undefined, so '8' counts by mode
      // alone, while ['17', 'WORKING'] also demands that state.
      const [mode, state] = [given].flat()
      return [name, when(({ plan }) => fitsWires(plan, mode) && (!state || plan.state === state))]
    }),
  ),
})
addModel(
  'PLA_JDX_HASGROUNDWIRE',
  wires({
    WKG: ['17', 'NOT_STARTED'],
    QBZS: '8',
    YKG: ['17', 'WORKING'],
    DSG: ['17', 'FINISHED'],
    QBCC: '12',
    YSG: ['17', 'COMPLETED'],
  }),
)
addModel('PLA_JDX_RECEIVE', wires({ ylq: '1', wlq: '2', bflq: '3', qblq: '4' }))
addModel('PLA_JDX_INSTALL', wires({ YZS: '5', WZS: '6', BFZS: '7', QBZS: '8' }))
addModel('PLA_JDX_DISMANTLE', wires({ YCC: '9', WCC: '10', BFCC: '11', QBCC: '12' }))
addModel('PLA_JDX_RETURN', wires({ YGH: '13', WGH: '14', BFGH: '15', QBGH: '16' }))

// --- duty by video ---------------------------------------------------------------------------------------------------

const isWatched = ({ plan, whole }: Work) => hasTerminal(whole) && plan.state !== 'NOT_STARTED'
/**
 * Derived from the team and not measured: a team of 5 gives 11, a team of 3 gives 9, and unwatched
 * work gives 0.
 */
const minutes = (work: Work) => (isWatched(work) ? 6 + teamOf(work.plan) : 0)
addModel('VIDEO_CONDITION', {
  ...work,
  fields: { ...work.fields, HAS_VIOLATION_COUNT: ['', isWatched, yesNo] },
  sums: {
    ...work.sums,
    COUNT_EXCEP_PLAN: when(isWatched),
    VIDEO_TIME: minutes,
    COUNT_OF_PROBLEM: when(each => isWatched(each) && Number(each.plan.riskLevel) === 4),
    // Watched work has started by definition, so whenever the next two sums give 360 and 300 this
    // one gives 480, and neither can exceed it.
    WORKING_TIME: ({ plan }) => (plan.state === 'NOT_STARTED' ? 0 : 480),
    EQUIPMENT_BIND_TIME: each => (isWatched(each) ? 360 : 0),
    ALL_AVG_EQUIPMENT_TIME: each => (isWatched(each) ? 300 : 0),
  },
  rates: {
    VIDEO_COVER_RATE: ['COUNT_OF_HAVECAMERA', 'COUNT_OF_NEEDCAMERA'],
    AVG_EQUIPMENT_RATE: ['EQUIPMENT_BIND_TIME', 'WORKING_TIME'],
    WORK_POWER_RATE: ['ALL_AVG_EQUIPMENT_TIME', 'EQUIPMENT_BIND_TIME'],
    VIDEO_RATE: ['COUNT_EXCEP_PLAN', 'COUNT'],
    AVG_VIDEO_TIME: ['VIDEO_TIME', 'COUNT_EXCEP_PLAN', 'each'],
    PROBLEM_RATE: ['COUNT_OF_PROBLEM', 'COUNT_EXCEP_PLAN'],
  },
})
