import { getZQGlobalDicTitle, getZQGloPlaDicTitle } from '@/common/businessServiceZQ/dictionary'
import { codeText, type CodeLike } from '@/common/code'
import type { State } from '@/components/card/fields'

const colors: Record<string, string> = {
  INACTIVE: '#ffa752',
  FREELY: '#1bbd81',
  WORKING: '#33ccff',
  FORBIDDEN: '#ff6f66',
  RETIRED: '#ce92ff',
}

interface Pooled {
  pool?: CodeLike
  /** What still keeps somebody from working: codes joined by ",". */
  checkItem?: CodeLike
}

export const unableText = '承包商或队伍不在工作池，不能参加作业'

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
  color: (!unable && colors[codeText(pool)]) || '#999999',
  why: unable ? [unableText] : itemsOf(items, checkItem),
})
