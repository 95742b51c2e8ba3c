import { getZQGloPlaDicTitle } from '@/common/businessServiceZQ/dictionary'
import { codeText, type Code } from '@/common/code'
import type { State, Tone } from '@/components/card/fields'

/** An outside company, or one that supervises work. */
export type Company = {
  id: string
  name: string
  shortName?: string
  classification?: Code
  pool?: Code
}

const poolTones: Record<string, Tone> = { WORKING: 'good', FORBIDDEN: 'bad' }
/** Whether the company may work. */
export const poolOf = ({ pool }: Company): State => ({
  text: getZQGloPlaDicTitle('OutCompanyPool', pool),
  tone: poolTones[codeText(pool)],
})
