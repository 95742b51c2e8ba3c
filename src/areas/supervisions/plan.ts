import { getDictText } from '@/common/businessServiceZQ/dictionary'
import { same, type CodeLike } from '@/common/code'
import { emit } from '@/common/events'
import { get, post, withQuery } from '@/common/httpServiceZQ'
import { listed, type Operation } from '@/common/operation'
import type { Plan } from '@/common/records'
import { done, foundOf } from '@/common/result'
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
export const visitKind = (visit: Visit): string => (isToTeam(visit) ? '下班组' : '去现场')

/** Small jobs have no name of their own. */
export const siteName = ({ plaAbstract, content = '' }: Plan): string => plaAbstract || content
export const dayOf = (time?: string): string => time?.slice(0, 10) ?? ''
export const atMidnight = (day: string): string => `${day} 00:00:00`

export const getSupervisionPlan = (id = '') =>
  get<SupervisionPlan | undefined>(withQuery('/quv-pla/supervisionCommand/detail/id', { id })).then(foundOf)

type Planned = Pick<SupervisionPlan, 'id' | 'supervisionType' | 'planId' | 'groupId' | 'groupName'> & {
  supervisionDate: string
}
const planned: Operation<Planned> = {
  makes: true,
  send: visit => post('/quv-pla/supervisionCommand/create', { ...visit }),
  async traces({ id: leaderCadreId, supervisionType, supervisionDate, planId, groupId }) {
    const next = { page: 1, size: 50, offset: 0 }
    const reply = await getRows<SupervisionPlan>('/quv-pla/supervision/query/page', next, {
      leaderCadreId,
      supervisionType,
    })
    // Not every list tells which site or team it is.
    const isSame = (known: CodeLike, own: CodeLike) => !known || same(known, own)
    return listed(
      reply.success ? done(reply.data.rows) : reply,
      plan => plan.id,
      plan =>
        dayOf(plan.supervisionDate) === dayOf(supervisionDate) &&
        (planId ? isSame(plan.planId, planId) : isSame(plan.groupId, groupId)),
    )
  },
}

/** An action that plans a visit. The id in it is the leader's. */
export const planning = (day: string, visit: Omit<Planned, 'supervisionDate'>) => ({
  ...planned,
  build: () => done({ ...visit, supervisionDate: atMidnight(day) }),
  // Another day would be another visit.
  outdated: tellOfPlans,
  done: '添加成功',
})

export const updatePlan = (plan: SupervisionPlan) =>
  post('/quv-pla/supervisionCommand/update', {
    id: plan.id,
    supervisionDate: atMidnight(dayOf(plan.supervisionDate)),
    ...(isToSite(plan) ? { planId: plan.planId } : { groupId: plan.groupId }),
  })

/** The lists of visits, and the leader's own tasks, are no longer right. */
export function tellOfPlans(): void {
  emit('refreshSupPlansManagePage')
  emit('refreshHomeSupervisions')
  emit('inspectUpLoad')
}

const stateOf = (plan: SupervisionPlan) => getDictText('SupervisionState', plan.state)
export const mayChange = (plan: SupervisionPlan): boolean => stateOf(plan) === '生效中'

export const planHead: CardHead<SupervisionPlan> = {
  title: plan => plan.planName,
  where: plan => [dayOf(plan.supervisionDate)],
  risk: plan => plan.riskLevel,
  state: plan => ({ text: stateOf(plan), tone: mayChange(plan) ? 'busy' : undefined }),
}
export const planFacts: Field<SupervisionPlan>[] = [
  { label: '督导类型', value: visitKind },
  { label: '作业类型', key: 'workType', dict: 'WorkType', when: isToSite },
]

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
