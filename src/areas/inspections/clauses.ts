/*
 * Finds clauses on the server or in the phone's copy, and describes the cards that show them. A
 * loader made by clauseLoader remembers between pages which source it uses, and with the copy it
 * does the filtering and paging itself. Page 1 has to be loaded first, because only then is the
 * source chosen.
 */
import { getDictText, getMultipDicText } from '@/common/businessServiceZQ/dictionary'
import { codeText, same, type Code } from '@/common/code'
import { getNetStateIsOffline_sync } from '@/common/locationSaveHelper/network'
import { done, type Result } from '@/common/result'
import { read } from '@/common/storage'
import type { CardHead, Field } from '@/components/card/fields'
import type { FilterValues } from '@/components/filter/fields'
import { getRows } from '@/composables/getRows'
import type { Next, Rows } from '@/composables/usePagedList'

/** A clause of the violation library. */
export interface Clause {
  id: string
  description: string
  accordingTerm?: string
  /** Codes of specialities, joined by "|". */
  major?: string
  score?: Code
  type?: Code
  character?: Code
  category?: Code
  stage?: Code
}

/**
 * These match when they contain what was typed, while `codes` have to be equal. A filter left
 * empty excludes nothing.
 */
const texts = ['description', 'accordingTerm'] as const
const codes = ['type', 'character', 'category'] as const

/** The phone's own copy answers like the server. */
export const fitsFilter = (clause: Clause, filter: FilterValues): boolean =>
  texts.every(name => !filter[name] || (clause[name] ?? '').includes(filter[name])) &&
  codes.every(name => !filter[name] || same(clause[name], filter[name])) &&
  (!filter.major || codeText(clause.major).split('|').includes(filter.major))

/** A list comes whole from the server or, where that doesn't give its first page, whole from the phone. */
export function clauseLoader() {
  // Each list needs a loader of its own; a shared one would let one list switch the source of
  // another.
  let isCopy = false
  return async (next: Next, filter: FilterValues): Promise<Result<Rows<Clause>>> => {
    const isFirst = next.page === 1
    const copy = read('regulations') as unknown as Clause[]
    // Decided anew with each first page, so a new search can return to the server once there is a
    // network.
    if (isFirst) isCopy = getNetStateIsOffline_sync()
    if (!isCopy) {
      // Only a first page with a copy to fall back on may fail quietly.
      const quiet = isFirst && copy.length > 0
      const reply = await getRows<Clause>('/quv-pla/regulations/_filter', next, filter, { quiet })
      // A later page hands its failure on: the copy may be ordered otherwise, and its rows could
      // repeat or skip some already shown.
      if (reply.success || !quiet) return reply
      isCopy = true
    }
    const found = copy.filter(clause => fitsFilter(clause, filter))
    // The total counts all that fit, not the slice: of 25, offset 20 and size 20 give 5 rows and a
    // total of 25.
    return done({ rows: found.slice(next.offset, next.offset + next.size), total: found.length })
  }
}

const majors = ({ major }: Clause) =>
  getMultipDicText(major ?? '', '|', 'ViolationMajor').replaceAll('|', '、')

/**
 * citedFields is made from this list, so a field added here appears with violations too.
 */
export const clauseFields: Field<Clause>[] = [
  { label: '违章表现', key: 'description' },
  { label: '依据条款', key: 'accordingTerm' },
  { label: '违章性质', key: 'type', dict: 'ViolationType' },
  { label: '专业', value: majors },
  { label: '要素阶段', key: 'stage', dict: 'ViolationStage', half: true },
  { label: '记分', key: 'score', half: true },
  { label: '违章类别', key: 'category', dict: 'ViolationCategory' },
]
/** What a violation shows of its clause, which it cites in words that may be changed. */
export const citedFields: Field<Clause>[] = [
  ...clauseFields.filter(({ key }) => key !== 'accordingTerm'),
  { label: '违章形式', key: 'character', dict: 'ViolationCharacter' },
]
export const clauseHead: CardHead<Clause> = {
  title: clause => clause.description,
  state: ({ character }) => ({ text: getDictText('ViolationCharacter', character) }),
}
