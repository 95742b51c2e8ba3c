/*
 * Shapes work tickets for lists and opens what they lead to: the ticket itself, or the plan it is
 * bound to. `ticketTime` turns the days of a filter into the span of time that a query takes.
 */
import { goTickets } from '@/common/businessServiceZQ/tickets'
import { openPlan } from '@/common/pages'
import type { CardHead, Tone } from '@/components/card/fields'
import type { FilterValues } from '@/components/filter/fields'
import type { PageHandle } from '@/platform/pages'
import { toast } from '@/platform/ui'
import { daysIn } from './planStatistics'

/** A work ticket, as the statistics service lists it. */
export interface TicketRow {
  ID: string
  TICKET_NO: string
  STATUS: string
  BEGIN_TIME?: string
  END_TIME?: string
  SIGN_TIME?: string
  DIRECTOR_NAME?: string
  SIGNER_NAME?: string
  LOCATION?: string
  /** The day of the plan that it is bound to. */
  PLAN_ID?: string
}

/** From the first second to the last. */
export function ticketTime(values: FilterValues): string | undefined {
  // A filter with a single day gives it as both first and last; one without days gives undefined,
  // and so no condition.
  const [first, last] = daysIn(values)?.split('~') ?? []
  return first && `${first} 00:00:00 ~ ${last} 23:59:59`
}

/**
 * A status that isn't listed is shown without a tone.
 */
const tones: Record<string, Tone> = { 待许可: 'warn', 待终结: 'busy' }
export const ticketHead: CardHead<TicketRow> = {
  title: ({ TICKET_NO }) => TICKET_NO,
  where: ({ LOCATION }) => [LOCATION],
  state: ({ STATUS }) => ({ text: STATUS, tone: tones[STATUS] }),
}
/**
 * Cuts "yyyy-MM-dd HH:mm:ss" after the minutes; a missing time becomes empty text.
 */
export const minute = (time?: string): string => time?.slice(0, 16) ?? ''

export const openTicket = (page: PageHandle, ticket: TicketRow) => goTickets(page, ticket, ticket.ID)
export const openTicketWork = (page: PageHandle, { PLAN_ID: planId }: TicketRow) =>
  planId ? openPlan(page, planId) : toast('作业id为空')
