import { dictionary } from '@/common/businessServiceZQ/dictionary'
import { formatDate } from '@/common/public/dates'
import { personInfo } from '@/common/session'
import { peek } from '@/common/storage'
import { now } from '@/platform/clock'
import { dayList } from './days'
import { planOf, type PlanData } from './record'

const minute = 60_000
const timeIn = (minutes: number) => formatDate(new Date(now() + minutes * minute), 'yyyy-MM-dd HH:mm')

/** The user's own unit and department, where a plan names none. */
export function ownUnits(plan: PlanData): PlanData {
  const person = personInfo()
  if (!plan.managementUnitId)
    Object.assign(plan, {
      managementUnitId: person?.unitId ?? '',
      managementUnitName: person?.unitName ?? '',
    })
  if (!plan.constructionUnitId)
    Object.assign(plan, {
      constructionUnitId: person?.deptId ?? '',
      constructionUnitName: person?.deptName ?? '',
    })
  return plan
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

export function newRepair(): PlanData {
  const person = personInfo()
  const me = { id: person?.id ?? '', name: person?.name ?? '' }
  const former = peek('bdqx')[me.id]
  const plan: PlanData = {
    ...planOf(),
    ...repairKind,
    rushRepair: true,
    content: '低压故障查找及处理',
    directorId: me.id,
    directorName: me.name,
    declareGroupId: person?.groupId ?? '',
    declareGroupName: person?.organizationPathName ?? person?.groupName ?? '',
    gridRiskLevel: dictionary('SRP_GRIDRISK_LEVEL').at(-1)?.value ?? '09',
    voltage: '08',
    electricMode: 'LIVE_WORKING',
    personNameList: former?.length ? former.map(member => ({ ...member })) : [me],
  }
  repairTimes(plan)
  return ownUnits(plan)
}
