import { dictionary } from '@/common/businessServiceZQ/dictionary'
import { same } from '@/common/code'
import { formatDate } from '@/common/public/dates'
import { ownPlace, personInfo, type Place } from '@/common/session'
import { peek } from '@/common/storage'
import { now } from '@/platform/clock'
import { dayList } from './days'
import { planOf, type PlanData } from './record'

const minute = 60_000
const timeIn = (minutes: number) => formatDate(new Date(now() + minutes * minute), 'yyyy-MM-dd HH:mm')

/** What a plan says of where somebody works. */
export const placeOf = ({ groupName = '', ...at }: Place = {}) => ({
  managementUnitId: at.unitId ?? '',
  managementUnitName: at.unitName ?? '',
  constructionUnitId: at.deptId ?? '',
  constructionUnitName: at.deptName ?? '',
  declareGroupId: at.groupId ?? '',
  declareGroupName: at.organizationPathName ?? groupName,
})
export type PlanPlace = ReturnType<typeof placeOf>

const units = ['managementUnit', 'constructionUnit'] as const
function put(plan: PlanData, place: PlanPlace, unit: (typeof units)[number] | 'declareGroup'): void {
  plan[`${unit}Id`] = place[`${unit}Id`]
  plan[`${unit}Name`] = place[`${unit}Name`]
}

/** The user's unit and department, where a plan names none. */
export function ownUnits(plan: PlanData): PlanData {
  for (const unit of units) if (!plan[`${unit}Id`]) put(plan, placeOf(personInfo()), unit)
  return plan
}

/** The writer belongs elsewhere by now, and what his plan has from there moves along. A team is that of the director. */
export function moveAlong(plan: PlanData, from: PlanPlace, to: PlanPlace): void {
  const directs = same(plan.directorId, personInfo()?.id)
  for (const unit of directs ? ([...units, 'declareGroup'] as const) : units) {
    const id = `${unit}Id` as const
    if (!same(from[id], to[id]) && same(plan[id], from[id])) put(plan, to, unit)
  }
}

export function newPlan(level = 5): PlanData {
  const time = timeIn(10)
  return ownUnits({ ...planOf(), beginTime: time, endTime: time, dailyRisks: dayList(time, time, [], level) })
}

export const repairHours = () => ({ beginTime: timeIn(0), endTime: timeIn(360) })

/** A repair begins when it is sent, and has six hours. */
export function repairTimes(plan: PlanData): void {
  const { beginTime, endTime } = repairHours()
  const [level = 4] = plan.dailyRisks.map(day => day.riskLevel)
  Object.assign(plan, {
    beginTime,
    endTime,
    dailyRisks: dayList(beginTime, beginTime, plan.dailyRisks, level),
  })
}

export const repairKind = { speciality: '03', workType: '0301', workCharacter: '05' }

/** The work of the user's own team, whichever organisation he looks at. */
export function newRepair(): PlanData {
  const person = personInfo()
  const me = { id: person?.id ?? '', name: person?.name ?? '' }
  const former = peek('bdqx')[me.id]
  const plan: PlanData = {
    ...planOf(),
    ...repairKind,
    ...placeOf(ownPlace()),
    rushRepair: true,
    content: '低压故障查找及处理',
    directorId: me.id,
    directorName: me.name,
    gridRiskLevel: dictionary('SRP_GRIDRISK_LEVEL').at(-1)?.value ?? '09',
    voltage: '08',
    electricMode: 'LIVE_WORKING',
    personNameList: former?.length ? former.map(member => ({ ...member })) : [me],
  }
  repairTimes(plan)
  return plan
}
