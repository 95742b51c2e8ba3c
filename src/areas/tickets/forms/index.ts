import type { Ticket } from '@/common/businessServiceZQ/tickets'
import type { PrintedLine } from '@/components/printed/printed'
import { distribution } from './distribution'
import { distributionQuv } from './distributionQuv'
import { infrastructure } from './infrastructure'
import { jobCard } from './jobCard'
import { lowPressure } from './lowPressure'
import { roadGate } from './roadGate'

/** The paper form of a ticket; nothing where this app has none for the kind of work. */
type TicketForm = (ticket: Ticket, workCharacter: string) => PrintedLine[] | undefined

export const ticketForms = {
  jobCard,
  roadGate,
  infrastructure,
  distribution,
  lowPressure,
  distributionQuv,
} satisfies Record<string, TicketForm>

/** 0 and false stand where nothing was filled in; but no grounding wire at all is an answer. */
export const printable = (ticket: object): object =>
  Object.fromEntries(
    Object.entries(ticket).filter(
      ([name, value]) => name === 'groundwireCount' || (value !== 0 && value !== false),
    ),
  )
