import { getZQGlobalDicTitle, getZQGloPlaDicTitle } from '@/common/businessServiceZQ/dictionary'
import { codeText, type CodeLike } from '@/common/code'
import type { State, Tone } from '@/components/card/fields'

const tones: Record<string, Tone> = { INACTIVE: 'warn', WORKING: 'good', FORBIDDEN: 'bad' }

interface Pooled {
  pool?: CodeLike
  /** What still keeps somebody from working: codes joined by ",". */
  checkItem?: CodeLike
}

const unableText = '承包商或队伍不在工作池，不能参加作业'

/** Who is in the working pool, but whose company or team is not, can't work either. */
export const isUnable = ({ pool }: Pooled, ...standings: (CodeLike | false)[]): boolean =>
  pool === 'WORKING' && standings.some(standing => standing !== false && standing !== 'WORKING')

const itemsOf = (dict: string, codes: CodeLike) => getZQGlobalDicTitle(dict, codes).split(',').filter(Boolean)

/** Whether a person, a team or a company may work; a tap tells what is in the way. */
export const poolState = (
  { pool, checkItem }: Pooled,
  { dict = 'OutPersonPool', items = 'PersonCheckItem', unable = false } = {},
): State => ({
  text: getZQGloPlaDicTitle(dict, pool),
  tone: unable ? 'warn' : tones[codeText(pool)],
  why: unable ? [unableText] : itemsOf(items, checkItem),
})
