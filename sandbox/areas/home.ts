import { route, type Call, type Json } from '../server/routes'
import { wordOf } from '../world/dictionaries'
import { fieldworkOf, type Day, type Inspection } from '../world/fieldwork'
import { addModel } from './statistics'

// --- shortcuts -----------------------------------------------------------------------------------------------------

const menusOf = ({ world, path }: Call) =>
  (world.part('menus', () => ({}) as Record<string, Json>)[path.split('/').pop()!] ??= {
    leader: ['zyjhbz', 'jcjhcx'],
    group: ['bzgk', 'zyjhbz'],
  })
route('GET', '/quv-app/2.0/menu/custom/*', menusOf)
route('PUT', '/quv-app/2.0/menu/custom/*', call => {
  Object.assign(menusOf(call), call.body)
  return { success: true, message: '保存成功' }
})

// --- figures of the statistics service -------------------------------------------------------------------------------

const sum = <R>(records: R[], count: (record: R) => number) =>
  records.reduce((total, record) => total + count(record), 0)
const teamOf = (day: Day) => day.workers.length + 1

function sizeOf(day: Day): [string, string] {
  if (teamOf(day) >= 10) return ['WCT10', '10人及以上']
  return teamOf(day) >= 3 ? ['WCT3', '3-9人'] : ['WCT1', '1-2人']
}
const riskOf = ({ riskLevel }: Day): [unknown, string] => [riskLevel, wordOf('RiskLevel', riskLevel)]
const filmed = (days: Day[]) => Math.ceil(days.length / 2)

const work = {
  records: ({ world }: Call) => fieldworkOf(world).days,
  place: (day: Day) => String(day.groupPath ?? ''),
  fields: {
    STATE: ({ state }: Day): [unknown, string] => [state, wordOf('DailyAllPlanState', state)],
    RISK_LEVEL: riskOf,
    ELECTRIC_MODE: ({ electricMode: mode }: Day): [unknown, string] => [
      mode,
      wordOf('WorkElectricMode', mode),
    ],
    SPECIALITY: ({ speciality }: Day): [unknown, string] => [speciality, wordOf('Speciality', speciality)],
    VOLTAGE: ({ voltage }: Day): [unknown, string] => [voltage, wordOf('Voltage', voltage)],
    WORKER_COUNT_TYPE: sizeOf,
  },
  measures: {
    COUNT: (days: Day[]) => days.length,
    WORKER_COUNT: (days: Day[]) => sum(days, teamOf),
    COUNT_OF_CAMERA: filmed,
    RATE_OF_CAMERA: (days: Day[]) => `${days.length ? Math.round((filmed(days) / days.length) * 100) : 0}%`,
    COUNT_OF_FC: () => 0,
    COUNT_OF_HELMET: filmed,
    COUNT_OF_BALL: (days: Day[]) => Math.floor(filmed(days) / 2),
    COUNT_OF_DT: () => 0,
  },
}
addModel('PLA_PLAN', { ...work, time: ['PERIOD', day => day.period] })
addModel('PLA_PLAN_WHOLE', { ...work, time: ['TIME', day => day.period] })

/** An inspection together with the day that it looked at. */
interface Visit {
  inspection: Inspection
  day: Day
}
const visits = ({ world }: Call) => {
  const { days, inspections } = fieldworkOf(world)
  return inspections.flatMap((inspection): Visit[] => {
    const day = days.find(({ id }) => id === inspection.planId)
    return day ? [{ inspection, day }] : []
  })
}
const violationsOf = ({ inspection }: Visit) => ((inspection.violations ?? []) as Json[]).length
const kinds: Record<string, string> = {
  BY_SELF: '到岗到位安全检查',
  BY_SAFETY: '现场安全督察(三级安全督察)',
}
const kindOf = ({ inspection: { type = 'BY_SELF' } }: Visit): [unknown, string] => [
  type,
  kinds[String(type)] ?? '',
]
const inspecting = {
  place: ({ day }: Visit) => work.place(day),
  time: ['DATE_', ({ day }: Visit) => day.period] as [string, (visit: Visit) => string],
}
addModel<Visit>('PLA_INSPECTION', {
  ...inspecting,
  records: visits,
  fields: {
    TYPE: kindOf,
    STATE: ({ inspection: { state } }) => [state, state === 'COMPLETED' ? '已执行' : '未开始'],
    RISK_LEVEL: ({ day }) => riskOf(day),
    PLANNED: ({ inspection: { planned } }) => [planned, planned ? '是' : '否'],
  },
  measures: { COUNT: found => found.length, VIOLATION_COUNT: found => sum(found, violationsOf) },
})
addModel<Visit>('PLA_VIOLATION', {
  ...inspecting,
  records: call => visits(call).flatMap(visit => Array<Visit>(violationsOf(visit)).fill(visit)),
  fields: { INSPECTION_TYPE: kindOf, RISK_LEVEL: ({ day }) => riskOf(day) },
  measures: { COUNT: found => found.length },
})
