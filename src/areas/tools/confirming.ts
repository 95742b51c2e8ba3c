import { haveSame } from '@/common/code'
import { done, together, type Result } from '@/common/result'
import { unsent } from '@/composables/useSend'

type Lines = { applianceId: string }[]
export const idsOf = (lines: Lines): string[] => lines.map(({ applianceId }) => applianceId)

/**
 * An order is confirmed with the tools that its page shows. A colleague may have taken one off, and may have confirmed it
 * without that one: it would be in somebody's hand, and recorded nowhere.
 */
export const confirming = (
  /** The ids of the tools on the page. */
  shown: () => string[],
  getLines: () => Promise<Result<Lines>>,
  /** The state to which this brings the order. */
  comes: { traces: (what: unknown) => Promise<Result<string[]>> },
) => ({
  async build(): Promise<Result<string[]>> {
    const lines = await getLines()
    if (!lines.success) return lines
    const isKnown = haveSame(idsOf(lines.data), shown())
    return isKnown ? done(shown()) : unsent('单中的器具已有变化，请核对')
  },
  before: (): string[] => [],
  async traces(ids: string[]): Promise<Result<string[]>> {
    const reply = await together(comes.traces(ids), getLines())
    if (!reply.success) return reply
    const [state, lines] = reply.data
    return done(haveSame(idsOf(lines), ids) ? state : [])
  },
})
