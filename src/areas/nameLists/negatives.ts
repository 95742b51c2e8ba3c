/*
 * Lists people who are barred from work for a while, builds the query that finds them, and lets an
 * entry be proved or released. Rows of the list come from the statistics service with upper-case
 * names, while getNegative reads the entry itself in another form. Both operations use that entry
 * afterwards to see whether the change has arrived. The state is judged by isBarred throughout,
 * which the lists of companies share.
 */
import { getDictText, getMultipDicText } from '@/common/businessServiceZQ/dictionary'
import { codeText, same, type CodeLike } from '@/common/code'
import { get, withQuery } from '@/common/httpServiceZQ'
import { computerDay } from '@/common/public/dates'
import { valued, type Operation } from '@/common/operation'
import type { Result } from '@/common/result'
import type { CardHead, State } from '@/components/card/fields'
import {
  codes,
  filterFields,
  fixed,
  pairs,
  toQuery,
  type FilterField,
  type FilterValues,
} from '@/components/filter/fields'
import { today } from '@/platform/clock'

/** Somebody who may not work for a while, as the statistics service lists it. */
export interface NegativeRow {
  ID: string
  PERSON_ID: string
  NAME?: string
  GROUP_PATH_NAME?: string
  /** Codes, joined by "|". */
  SPECIALITY?: string
  STATE?: string
  RANK?: string
  NUM?: CodeLike
  YEAR_NUM?: CodeLike
  VIOLATIONS_NUMBER?: CodeLike
  CURRENT_YEAR_DEDUCTED?: CodeLike
  CONFIRM_TIME?: string
  START_DATE?: string
  STOP_DATE?: string
}

/** The entry itself, of a person or of a team. */
export interface Negative {
  id: string
  personId?: string
  name?: string
  speciality?: string
  state?: string
  startDate?: string
  eliminateTime?: string
  examAttachmentId?: string
  educationAttachmentId?: string
}

/**
 * Decides the tone of a state as well as whether a release has succeeded, so a change here affects
 * both.
 */
export const isBarred = (state: CodeLike): boolean => codeText(state) === 'STOP_WORK'
export const negativeState = (state?: string): State => ({
  text: getDictText('NegativeState', state),
  tone: isBarred(state) ? 'bad' : 'good',
})

export const negativeHead: CardHead<NegativeRow> = {
  title: ({ NAME }) => NAME,
  personId: ({ PERSON_ID }) => PERSON_ID,
  // The codes stay parted by "|" while they are translated, as getMultipDicText is told that sign;
  // only then is it replaced for display. A row without any gives an empty text.
  where: ({ GROUP_PATH_NAME, SPECIALITY }) => [
    GROUP_PATH_NAME,
    getMultipDicText(SPECIALITY ?? '', '|', 'Speciality').replaceAll('|', '、'),
  ],
  state: ({ STATE }) => negativeState(STATE),
}
/**
 * Counted from the current day, so the text for the same row changes from day to day; without an
 * end date it is empty.
 */
export const timeLeft = ({ STOP_DATE }: NegativeRow): string =>
  STOP_DATE ? computerDay(today(), STOP_DATE) : ''

// --- looking for them ----------------------------------------------------------------------------------------------

const text = (label: string, key: string): FilterField => ({ kind: 'text', label, key })
/**
 * A condition that allows several codes also needs an entry in negativeQuery, which is where their
 * commas become "~".
 */
export const negativeConditions: FilterField[] = [
  text('姓名', 'NAME'),
  text('单位', 'PERSON_UNIT_NAME'),
  text('班组', 'PERSON_TEAM_NAME'),
  codes('专业', 'SPECIALITY', 'Speciality'),
  codes('状态', 'STATE', 'NegativeState'),
  codes('业务池', 'POOL', 'Pool'),
  text('纳入次数', 'NUM'),
  codes('负面清单级别', 'RANK', 'NegativeRank'),
  fixed('人员类型', 'DISCRIMINATOR', pairs('主业=MAIN_PERSON 外协=OUT_PERSON')),
  filterFields.beginDate,
  filterFields.endDate,
]

/** The statistics service has its own sign between several codes. */
const several = (name: string) => (chosen: string) => ({ [name]: chosen.replaceAll(',', '~') })
export const negativeQuery = (values: FilterValues): Record<string, unknown> => ({
  ...toQuery(values, {
    SPECIALITY: several('SPECIALITY'),
    STATE: several('STATE'),
    POOL: several('POOL'),
    RANK: several('RANK'),
    // The first day builds the whole range, from its first second to the last second of the end
    // day. Since the end date is switched off below, it never goes out by itself.
    beginDate: (first, { endDate: last }) => (last ? { TIME: `${first} 00:00:00 ~ ${last} 23:59:59` } : {}),
    endDate: false,
  }),
  '@orders': '!CONFIRM_TIME',
  NEGATIVE_TYPE: 'PEOPLE',
})

// --- proving and releasing -----------------------------------------------------------------------------------------

// Both change the entry although they are GET requests: they go out once for each tap.

export type EvidenceMember = 'examAttachmentId' | 'educationAttachmentId'

/** What shows that somebody may work again. */
export const proving = (negativeId: string, type: EvidenceMember): Operation<string[]> => ({
  // Only the first file of the list is used. The type names the kind of proof for the server and
  // also the member of the entry that traces reads.
  send: ([attachmentId]) =>
    get(
      withQuery('/quv-pla/extra/enclosure/negativeId/attachmentId/type', { negativeId, attachmentId, type }),
    ),
  before: () => [],
  // The closing check on fileId keeps an empty list from passing as proved when the entry has no
  // attachment either.
  traces: async ([fileId]) =>
    valued(await getNegative(negativeId), entry => same(entry?.[type], fileId) && fileId),
})

/** Somebody, or a team, may work again. */
export const releasing: Operation<string> = {
  send: negativeId => get(withQuery('/quv-pla/extra/negative/negativeId', { negativeId })),
  before: () => [],
  // The entry must still be found: a reply without one proves no release.
  traces: async negativeId =>
    valued(await getNegative(negativeId), entry => !!entry && !isBarred(entry.state)),
}

/**
 * The operations above can use this although it is defined after them, because their functions run
 * only once the module has loaded.
 */
export const getNegative = (negativeId: string): Promise<Result<Negative | undefined>> =>
  get(withQuery('/quv-pla/extra/negatives/_query/negativeId', { negativeId }))
