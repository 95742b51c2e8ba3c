/*
 * Defines how field workers are searched and shown, with main people and outside people kept
 * apart. One set of filter values serves both: the conditions fill its keys, and each query picks
 * those that concern its kind and adds fixed ones. Workers are then turned into a card head,
 * fields and a note, where the head and the note share one rule for finding somebody's place. The
 * signed-in person determines the starting organisation, the levels on offer and who may reset a
 * password.
 */
import { dictionary, getZQGloPlaDicTitle } from '@/common/businessServiceZQ/dictionary'
import type { Code } from '@/common/code'
import { personInfo } from '@/common/session'
import type { CardHead, Field } from '@/components/card/fields'
import { codes, type FilterField, type FilterValues } from '@/components/filter/fields'
import { isMain, type Person } from './person'
import { isUnable, poolState } from './pool'

/** Somebody who may work in the field, as the query lists them. */
export interface Worker {
  person: Person
  group?: { unitId?: string; pathName?: string }
  worker?: { organizationPathName?: string }
  team?: { pool?: string; name?: string }
  companyWorker?: { state?: string; companyName?: string }
  tctpTitles?: Code[]
  discriminatorText?: string
}

// --- conditions ---------------------------------------------------------------------------------------------------------

const me = personInfo
/** Where the user belongs, from the own group upwards. */
const levels = () => {
  const { groupId, groupName, deptId, deptName, unitId, unitName } = me() ?? {}
  // The group is left out when it is the department itself, as two choices would then carry the
  // same value.
  return [
    ...(groupId && groupId !== deptId ? [{ name: '本班组', value: groupId, organisation: groupName }] : []),
    { name: '本部门', value: deptId ?? '', organisation: deptName },
    { name: '本单位', value: unitId ?? '', organisation: unitName },
  ]
}
/**
 * Organisation and level start with the same id, and the linked changes of the two fields keep
 * them equal from then on.
 */
export const startValues = (): FilterValues => ({
  organizationId: me()?.unitId ?? '',
  organizationName: me()?.unitName ?? '',
  level: me()?.unitId ?? '',
})

const text = (label: string, key: string): FilterField => ({ kind: 'text', label, key })
const name = text('人员姓名', 'name')
const account = text('帐号', 'userAccount')
const level: FilterField = {
  kind: 'choice',
  label: '',
  key: 'level',
  choices: levels,
  preset: () => me()?.unitId ?? '',
  linked: {
    keys: ['organizationId', 'organizationName'],
    // The name has to change along with the id. An id that is none of the user's levels gets an
    // empty name.
    change: ({ level = '' }) => ({
      organizationId: level,
      organizationName: levels().find(({ value }) => value === level)?.organisation ?? '',
    }),
  },
}

export const mainConditions: FilterField[] = [
  name,
  account,
  {
    kind: 'organisation',
    label: '组织机构',
    key: 'organizationId',
    nameKey: 'organizationName',
    ask: { root: true },
    linked: { keys: ['level'], change: ({ organizationId = '' }) => ({ level: organizationId }) },
  },
  level,
  codes('人员性质', 'character', 'MainPersonClassification'),
  codes('专业', 'speciality', 'Speciality'),
  codes('三种人身份', 'tctpTitle', 'PersonTctpTitle'),
  codes('职位', 'positionCategory', 'PersonPositionCategory'),
]
/**
 * Main people have their own conditions and query, so their kind is not offered among the outside
 * ones.
 */
const isOutside = ({ value }: { value: string }) => value !== 'MAIN_PERSON'
export const outsideConditions: FilterField[] = [
  name,
  account,
  text('队伍名称', 'teamName'),
  text('社会承包商', 'companyName'),
  {
    kind: 'choice',
    label: '人员类型',
    key: 'discriminators',
    several: true,
    choices: () => dictionary('PersonDiscriminator').filter(isOutside),
  },
  codes('业务池', 'pools', 'OutPersonPool'),
  {
    kind: 'choice',
    label: '队伍负责人',
    key: 'leader',
    choices: () => [
      { name: '否', value: 'false' },
      { name: '是', value: 'true' },
    ],
  },
  // Where somebody looks holds here too: a reset brings it back from here as well.
  { ...level, when: () => false },
]

/**
 * Takes the keys as one string separated by spaces. A key without a value stays in the result as
 * undefined.
 */
const pick = (values: FilterValues, keys: string) =>
  Object.fromEntries(keys.split(' ').map(key => [key, values[key]]))
/** What was chosen for one kind of people stays in force for the other, as far as it concerns them. */
export const mainQuery = (values: FilterValues) => ({
  ...pick(values, 'name userAccount leader organizationId speciality tctpTitle character positionCategory'),
  discriminators: 'MAIN_PERSON',
  pools: 'INACTIVE,FREELY,WORKING,FORBIDDEN',
})
/**
 * With no kind chosen, the three outside kinds are named explicitly, so the query stays limited to
 * them.
 */
export const outsideQuery = (values: FilterValues) => ({
  ...pick(values, 'name userAccount leader organizationId pools companyName teamName'),
  discriminators: values.discriminators || 'SERVICE_PERSON,OUT_PERSON,DESIGN_PERSON',
  teamMode: '0',
})

// --- rows ---------------------------------------------------------------------------------------------------------------

const isHeldBack = ({ person, team, companyWorker }: Worker): boolean =>
  isUnable(person, !!team && (team.pool ?? ''), !!companyWorker && (companyWorker.state ?? ''))

/**
 * The first place that isn't empty wins, from the group's path down to the bare company name; an
 * empty path falls through to the next.
 */
const placeOf = ({ group, worker, team, companyWorker }: Worker) =>
  group?.pathName || worker?.organizationPathName || team?.name || companyWorker?.companyName || ''
/** The company and the team: between them two teams of the same name differ. */
function unitsOf(worker: Worker): string[] {
  const path = placeOf(worker).split('/')
  // 省电力公司/云溪供电公司/配电运检部/配电一班 gives 云溪供电公司 and 配电一班: the last part ending in 公司, then the last part
  // of all. The set merges the two when the path ends with the company. Splitting yields at least
  // one part, even for an empty place, so the last one exists.
  return [...new Set([path.findLast(name => name.endsWith('公司')) ?? '', path.at(-1)!])]
}
/** Who is meant, where others have the same name. */
export const workerNote = (worker: Worker): string =>
  [worker.person.userAccount, placeOf(worker)].filter(Boolean).join(' ')

export const workerHead: CardHead<Worker> = {
  title: ({ person }) => person.name,
  personId: ({ person }) => person.id,
  // Entries can be empty or undefined when a worker has no place or account.
  where: worker => [
    worker.discriminatorText || getZQGloPlaDicTitle('PersonDiscriminator', worker.person.discriminator),
    ...unitsOf(worker),
    worker.person.userAccount,
  ],
  // Main people get no state. For others, a missing team or company is skipped, while one that is
  // there without a pool or state counts as not working and holds back a person who is in the
  // pool.
  state: worker =>
    isMain(worker.person) ? undefined : poolState(worker.person, { unable: isHeldBack(worker) }),
}
export const workerFields: Field<Worker>[] = [
  { label: '三种人', key: 'tctpTitles', dict: 'PersonTctpTitle' },
  { label: '年扣分', key: 'person.currentYearDeducted' },
  { label: '历史扣分', key: 'person.historicallyDeducted' },
]

/** Safety officers look after the people of their unit. */
export const mayResetPassword = ({ group }: Worker): boolean =>
  !!me()?.isSafetyDept && !!group && group.unitId === me()?.unitId
