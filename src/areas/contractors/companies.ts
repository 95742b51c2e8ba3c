import { getZQGloPlaDicTitle } from '@/common/businessServiceZQ/dictionary'
import { codeText, type Code } from '@/common/code'

/** An outside company, or one that supervises work. */
export type Company = {
  id: string
  name: string
  shortName?: string
  classification?: Code
  pool?: Code
}

const poolColors: Record<string, string> = {
  FREELY: 'var(--brand)',
  WORKING: 'var(--good)',
  FORBIDDEN: 'var(--bad)',
}
/** Whether the company may work. */
export const poolOf = ({ pool }: Company) => ({
  text: getZQGloPlaDicTitle('OutCompanyPool', pool),
  color: poolColors[codeText(pool)] ?? 'var(--ink-3)',
})
