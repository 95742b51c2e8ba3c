import { foreignPlace, soughtPlace, unknownPlace, type Site } from '@/areas/site/site'
import { startedAt } from '@/common/businessServiceZQ/queuedDay'
import { same } from '@/common/code'
import { mediaTypes, type MediaItem } from '@/common/media'
import { compareNow, dealZqTime } from '@/common/public/dates'
import { uniqueArrByKey } from '@/common/public/lists'
import type { DailyPlan } from '@/common/records'
import { stages, stagesDone, type StageGroup, type StageIndex } from '@/common/stages'
import type { Check } from '@/composables/useAction'

// The rules of a day in the field: which stage is open, what it needs, and who may do what.

/** The day to show: one that was not cancelled is preferred, and any day is better than none. */
export function pickDay(plans: DailyPlan[], date: string): DailyPlan | undefined {
  const ofDay = plans.filter(plan => plan.period === dealZqTime(date))
  return ofDay.find(plan => plan.state !== 'REVOKED') ?? ofDay[0] ?? plans.at(-1)
}

const isCharacter = (plan: DailyPlan, ...codes: string[]) =>
  codes.some(code => same(plan.workCharacter, code))
const isRenewal = (plan: DailyPlan) => same(plan.projectType, '01')

/** The photo groups of a stage that this kind of work has. */
export const groupsOf = (plan: DailyPlan, index: StageIndex): StageGroup[] =>
  stages[index].groups.filter(({ group }) => {
    if (group === '2') return isRenewal(plan)
    if (index === 0 && group === '0') return !isCharacter(plan, '02')
    if (index === 1 && group === '1') return !isCharacter(plan, '05')
    return true
  })

interface Need {
  least: number
  toast: string
}

/** What must be there before the stage can be submitted. */
export function needOf(plan: DailyPlan, index: StageIndex, group: string): Need | undefined {
  if (index === 1 || !groupsOf(plan, index).some(each => each.group === group)) return undefined
  if (index === 0 && isCharacter(plan, '05'))
    return group === '0' ? { least: 1, toast: '票卡单图片至少提交一张' } : undefined
  if (group === '2') return { least: 1, toast: '技改大修现场图片不能为空' }
  if (index === 0)
    return group === '0'
      ? { least: 2, toast: '票卡单图片至少提交两张' }
      : { least: 1, toast: '班前会及安全交底图片不能为空' }
  if (group !== '1') return undefined
  if (same(plan.speciality, '06')) return { least: 1, toast: '信息专业班后会图片不能为空' }
  return isCharacter(plan, '02')
    ? undefined
    : { least: 1, toast: '请上传“票卡单”每日终结（收工）时间的照片！' }
}

export const ofGroup = (items: MediaItem[], group: string): MediaItem[] =>
  items.filter(item => same(item.picture_group ?? 0, group))

interface Submission {
  plan: DailyPlan
  index: StageIndex
  items: MediaItem[]
  site: Site
  offline: boolean
  /** Photos only, without moving the stage. */
  upload: boolean
}

const tenMinutes = 600_000

/** Everything that keeps a stage from being sent, in the order in which it is told. */
export function stageChecks({ plan, index, items, site, offline, upload }: Submission): Check[] {
  /** Photos that follow later have no place of their own. */
  const follows = index < stagesDone(plan)
  const start = startedAt(plan)
  const tooEarly =
    !upload && index === 2 && !isCharacter(plan, '03', '05') && !!start && compareNow(start) < tenMinutes
  return [
    ...(follows ? [] : [soughtPlace(site), ...(offline ? [] : [unknownPlace(site, !upload)])]),
    ...(follows ? [] : groupsOf(plan, index)).map(({ group, title }) => {
      const need = needOf(plan, index, group)
      const when = need && ofGroup(items, group).length < need.least
      return { when, toast: need?.toast ?? '', field: title }
    }),
    { when: tooEarly, toast: '开工之后10分钟内不允许收工' },
    ...(follows ? [] : [foreignPlace(site)]),
  ]
}

/** The stored files of a stage: the director's own, then those of each member. A director may be both. */
export function storedItems(
  plan: DailyPlan,
  workers: ({ personId: string; personName: string } & Record<string, unknown>)[],
  index: StageIndex,
): MediaItem[] {
  const itemsOf = (
    record: Record<string, unknown>,
    person: { personId?: string; personName?: string },
    member: boolean,
  ) =>
    groupsOf(plan, index).flatMap(group => {
      const ids = record[(member && group.memberList) || group.list]
      return (Array.isArray(ids) ? (ids as string[]) : []).map((fileId): MediaItem => ({
        fileId,
        type: mediaTypes.photo,
        picture_group: group.group,
        ...person,
      }))
    })
  const director = { personId: plan.directorId, personName: plan.directorName }
  const all = [
    ...itemsOf(plan, director, false),
    ...workers.flatMap(worker =>
      itemsOf(worker, { personId: worker.personId, personName: worker.personName }, true),
    ),
  ]
  return uniqueArrByKey(all, 'fileId')
}
