import { getZQGloPlaDicTitle } from '@/common/businessServiceZQ/dictionary'
import { codeText, type CodeLike } from '@/common/code'

const colors: Record<string, string> = {
  INACTIVE: '#ffa752',
  FREELY: '#1bbd81',
  WORKING: '#33ccff',
  FORBIDDEN: '#ff6f66',
  RETIRED: '#ce92ff',
}

/** Whether somebody may work. Who is in the working pool but can't work for another reason stands there in grey. */
export const poolMark = (pool: CodeLike, { dict = 'OutPersonPool', unable = false } = {}) => ({
  text: getZQGloPlaDicTitle(dict, pool),
  color: (!unable && colors[codeText(pool)]) || '#999999',
})
