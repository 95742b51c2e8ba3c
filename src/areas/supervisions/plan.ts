/*
 * Looks up, makes, cancels and moves the planned visits of leaders, and says how cards and filters
 * show them. Each operation pairs a `send` with a way to look on the server for what became of it,
 * so that a request without an answer can be traced. Both sides of such a comparison are first
 * brought to the same form: a day without its time, and the id of the site or team as text. After
 * a change the lists elsewhere are told through events, not through calls.
 */
import { getDictText } from '@/common/businessServiceZQ/dictionary'
import { codeText, same, type CodeLike } from '@/common/code'
import { emit } from '@/common/events'
import { get, post, withQuery } from '@/common/httpServiceZQ'
import { listed, removed, valued, type Operation } from '@/common/operation'
import type { Plan } from '@/common/records'
import { done, foundOf, together } from '@/common/result'
import { personInfo } from '@/common/session'
import type { CardHead, Field } from '@/components/card/fields'
import { codes, type FilterField } from '@/components/filter/fields'
import { getRows } from '@/composables/getRows'

/** On which day a leader visits a team, or the site of a day's work. */
export interface SupervisionPlan {
  id: string
  leaderCadreId?: string
  leaderName?: string
  /** "01" to a team, "02" to a site. */
  supervisionType?: string
  /** The day of work that is visited. */
  planId?: string
  groupId?: string
  groupName?: string
  /** Of the site or the team. */
  planName?: string
  supervisionDate?: string
  state?: string
  riskLevel?: CodeLike
  workType?: CodeLike
  speciality?: CodeLike
  workCharacter?: CodeLike
  location?: string
  content?: string
  leadingDeptName?: string
  creatorName?: string
}
type Visit = Pick<SupervisionPlan, 'supervisionType'>

export const isToTeam = ({ supervisionType }: Visit): boolean => same(supervisionType, '01')
export const isToSite = ({ supervisionType }: Visit): boolean => same(supervisionType, '02')
/**
 * Whatever isn't "01" reads as a visit to a site here, also a missing type, for which `isToSite`
 * is false. So the text alone doesn't prove that there is a `planId`.
 */
export const visitKind = (visit: Visit): string => (isToTeam(visit) ? '下班组' : '去现场')

/** Small jobs have no name of their own. */
export const siteName = ({ plaAbstract, content = '' }: Plan): string => plaAbstract || content
/**
 * Takes the first ten characters: '2026-12-23 10:00' gives '2026-12-23', and a missing time gives
 * an empty text.
 */
export const dayOf = (time?: string): string => time?.slice(0, 10) ?? ''
/**
 * Expects a bare day; a text with a time in it must go through `dayOf` first, as `changing` does.
 */
export const atMidnight = (day: string): string => `${day} 00:00:00`

export const getSupervisionPlan = (id = '') =>
  get<SupervisionPlan | undefined>(withQuery('/quv-pla/supervisionCommand/detail/id', { id })).then(foundOf)

/**
 * The `id` is the leader's here, while in `SupervisionPlan` it is the plan's. The day is mandatory
 * because tracing compares it.
 */
type Planned = Pick<SupervisionPlan, 'id' | 'supervisionType' | 'planId' | 'groupId' | 'groupName'> & {
  supervisionDate: string
}
/**
 * The team counts only where `planId` is null or undefined. A stored plan and a wanted visit both
 * pass through here, so that their targets can be compared.
 */
const targetOf = ({ planId, groupId }: Partial<Planned>) => codeText(planId ?? groupId)
const planned: Operation<Planned> = {
  makes: true,
  send: visit => post('/quv-pla/supervisionCommand/create', { ...visit }),
  /** The list tells neither where the leader goes nor who has planned it. */
  async traces({ id: leaderCadreId, supervisionType, supervisionDate, ...visit }) {
    // One page of 50 rows is read, already narrowed to this leader and this kind of visit.
    const next = { page: 1, size: 50, offset: 0 }
    const conditions = { leaderCadreId, supervisionType }
    const reply = await getRows<SupervisionPlan>('/quv-pla/supervision/query/page', next, conditions)
    if (!reply.success) return reply
    // Only the day is compared: '2026-12-23 00:00:00' and '2026-12-23' match.
    const alike = reply.data.rows.filter(row => dayOf(row.supervisionDate) === dayOf(supervisionDate))
    // This costs one request for each row, which is why the rows are narrowed to the day before.
    const plans = await together<SupervisionPlan[]>(...alike.map(({ id }) => getSupervisionPlan(id)))
    // A colleague may have planned the same visit, so the creator must also be the person who is
    // logged in.
    return listed(
      plans,
      plan => plan.id,
      plan => targetOf(plan) === targetOf(visit) && same(plan.creatorName, personInfo()?.name),
    )
  },
}

/** An action that plans a visit. The id in it is the leader's. */
export const planning = (day: string, visit: Omit<Planned, 'supervisionDate'>) => ({
  ...planned,
  // The day '2026-12-23' goes out as '2026-12-23 00:00:00'. `send` and `traces` come from
  // `planned` and get what is built here.
  build: () => done({ ...visit, supervisionDate: atMidnight(day) }),
  // Another day would be another visit.
  keepRest: tellOfPlans,
  done: '添加成功',
})

/** A visit that nobody wants any more. */
export const cancelling = (id: string): Operation<undefined> => ({
  // The deletion goes out as a GET with the id in its query. `removed` gets the lookup of the same
  // id, to find out whether the plan is still there.
  send: () => get(withQuery('/quv-pla/supervisionCommand/delete/id', { id })),
  ...removed(() => getSupervisionPlan(id)),
})

/** When it is, and where. */
const visitOf = ({ supervisionDate, planId, groupId, ...visit }: SupervisionPlan) =>
  `${dayOf(supervisionDate)} ${codeText(isToSite(visit) ? planId : groupId)}`
export const changing: Operation<SupervisionPlan> = {
  // Any time of day is dropped: '2026-12-24 08:30' is sent as '2026-12-24 00:00:00'. Only the
  // target that fits the kind of visit goes along.
  send: plan =>
    post('/quv-pla/supervisionCommand/update', {
      id: plan.id,
      supervisionDate: atMidnight(dayOf(plan.supervisionDate)),
      ...(isToSite(plan) ? { planId: plan.planId } : { groupId: plan.groupId }),
    }),
  // Day and target must both be the wanted ones. The text that is returned holds at least the
  // space between them, so it can't be mistaken for the false of a mismatch.
  traces: async visit =>
    valued(await getSupervisionPlan(visit.id), known => visitOf(known) === visitOf(visit) && visitOf(known)),
}

/** The lists of visits, and the leader's own tasks, are no longer right. */
export function tellOfPlans(): void {
  emit('refreshSupPlansManagePage')
  emit('refreshHomeSupervisions')
  emit('inspectUpLoad')
}

const stateOf = (plan: SupervisionPlan) => getDictText('SupervisionState', plan.state)
/**
 * Goes by the dictionary's text, not by the code: a state for which the dictionary has another
 * text, or none, can't be changed.
 */
export const mayChange = (plan: SupervisionPlan): boolean => stateOf(plan) === '生效中'

export const planHead: CardHead<SupervisionPlan> = {
  title: plan => plan.planName,
  where: plan => [dayOf(plan.supervisionDate)],
  risk: plan => plan.riskLevel,
  // The tone follows the same rule as the permission to change, so a busy card is one that may be
  // changed.
  state: plan => ({ text: stateOf(plan), tone: mayChange(plan) ? 'busy' : undefined }),
}
export const planFacts: Field<SupervisionPlan>[] = [
  { label: '督导类型', value: visitKind },
  { label: '作业类型', key: 'workType', dict: 'WorkType', when: isToSite },
]

/**
 * The keys are those of `SupervisionPlan`.
 */
export const planConditions: FilterField[] = [
  { kind: 'text', label: '督导现场', key: 'planName' },
  codes('督导类型', 'supervisionType', 'SupervisionType', false),
  codes('状态', 'state', 'SupervisionState', false),
  codes('风险等级', 'riskLevel', 'RiskLevel', false),
]

export const planFields: Field<SupervisionPlan>[] = [
  { label: '牵头部门', key: 'leadingDeptName' },
  { label: '录入人', key: 'creatorName' },
  { label: '督导领导', key: 'leaderName' },
  { label: '督导类型', value: visitKind },
]
export const dayFields: Field<SupervisionPlan>[] = [
  { label: '作业地点', key: 'location' },
  { label: '专业', key: 'speciality', dict: 'Speciality', half: true },
  { label: '作业类型', key: 'workType', dict: 'WorkType', half: true },
  { label: '工作性质', key: 'workCharacter', dict: 'WorkCharacter', half: true },
  { label: '作业内容', key: 'content' },
]
