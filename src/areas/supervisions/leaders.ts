/*
 * Asks the servers for leaders and describes how they are shown and searched. A filter's values
 * pass through `toQuery`, where `ofUnit` renames the organisation for the servers, before
 * `getRows` asks for a page of the list. The fields below serve both a short list of facts and the
 * full details of a leader.
 */
import { getDictText, getMultipDicText } from '@/common/businessServiceZQ/dictionary'
import { get, withQuery } from '@/common/httpServiceZQ'
import { foundOf } from '@/common/result'
import type { CardHead, Field } from '@/components/card/fields'
import { codes, filterFields, toQuery, type FilterField, type FilterValues } from '@/components/filter/fields'
import { getRows } from '@/composables/getRows'
import type { Next } from '@/composables/usePagedList'
import type { PageHandle } from '@/platform/pages'

/** A leader who may visit sites and teams. The id is not that of the person. */
export interface Leader {
  id: string
  name: string
  sex?: string
  status?: string
  personOrganizationPathName?: string
  job?: string
  position?: string
  /** Joined by ";". */
  work?: string
}

export const getLeader = (id = '') =>
  get<Leader | undefined>(withQuery('/quv-otp/personLeader/id', { id })).then(foundOf)

/** How the servers call the condition on the organisation. */
export const ofUnit = { groupId: 'organizationId', groupName: false } as const
/**
 * `isPerfect` comes after the conditions, so none of them can replace it.
 */
export const getLeaders = (next: Next, conditions: FilterValues) =>
  getRows<Leader>('/quv-otp/personLeader/query/page', next, { ...toQuery(conditions, ofUnit), isPerfect: 1 })

/** Leaders, and how many visits are planned for each. */
export const getPlannedLeaders = (next: Next, conditions: FilterValues) =>
  getRows<Leader & { num?: number }>(
    '/quv-otp/personLeader/getPlanSupervisionPage',
    next,
    // The condition names a person, not a leader.
    toQuery(conditions, { ...ofUnit, leaderId: 'personId', leaderName: false }),
  )

export const openLeader = (page: PageHandle, leaderId?: string) =>
  page.open('pages/quorlin/leaderSupervision/leaderInfo', { leaderId })

/**
 * Defined apart because it is used twice: at full width among the facts, and as a copy at half
 * width among the details.
 */
const position: Field<Leader> = { label: '领导职级', key: 'position', dict: 'LeaderPositionLeGrade' }
const work: Field<Leader> = {
  label: '分管工作',
  // Several codes stand in one text, so they are split at ";" and looked up one by one, which a
  // plain `dict` field isn't given to do here. A leader without any gives an empty text.
  value: leader => getMultipDicText(leader.work ?? '', ';', 'LeaderJob'),
}

export const leaderHead: CardHead<Leader> = { title: leader => leader.name, where: leader => [leader.job] }
export const leaderFacts = [position, work]
/**
 * The sex is shown as it came where the dictionary has no text for it, so an unknown code stays
 * visible.
 */
export const leaderFields: Field<Leader>[] = [
  { label: '领导姓名', key: 'name' },
  { label: '领导性别', value: ({ sex }) => getDictText('Sex', sex) || sex, half: true },
  { label: '在职状态', key: 'status', dict: 'JobSituation', half: true },
  { label: '所属单位', key: 'personOrganizationPathName' },
  { label: '领导职务', key: 'job', half: true },
  { ...position, half: true },
  work,
]

/**
 * The last three keys are names of fields of `Leader`; a key that the servers call otherwise needs
 * an entry in the map given to `toQuery`, as the organisation has.
 */
export const leaderConditions: FilterField[] = [
  filterFields.organisation,
  { kind: 'text', label: '领导姓名', key: 'name' },
  codes('领导职级', 'position', 'LeaderPositionLeGrade', false),
  codes('分管工作', 'work', 'LeaderJob', false),
]
