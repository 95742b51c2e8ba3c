import { codeText, haveSame, type Code } from '@/common/code'
import { done, together, type Result } from '@/common/result'
import { unsent } from '@/composables/useSend'

/** A tool, or so many of a kind. */
type Lines = { applianceId?: string; needDetailId?: string; needNum?: Code }[]
export const idsOf = (lines: Lines): string[] =>
  lines.map(({ applianceId, needDetailId, needNum }) => applianceId ?? `${needDetailId} ${codeText(needNum)}`)

/**
 * An order is confirmed with the lines that its page shows. A colleague may have taken one off, and may have confirmed it
 * without that one: it would be in somebody's hand, and recorded nowhere.
 */
export const confirming = (
  /** The ids of the lines on the page. */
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
