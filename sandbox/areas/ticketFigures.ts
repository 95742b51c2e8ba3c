import type { Call } from '../server/routes'
import { daysOf, wholeOf } from '../world/fieldwork'
import { workplaceOf } from '../world/teams'
import { ticketsOf, type Ticket } from '../world/tickets'
import { addModel, isWithin } from './statistics'

/** A ticket names the day of the plan that it is bound to. */
const bound = ({ world, now }: Call, { planId }: Ticket) => {
  if (!planId) return ''
  const days = daysOf(world, wholeOf(world, planId))
  return (days.find(({ period }) => isWithin('@today', now, period)) ?? days.at(-1))?.id
}

addModel<Ticket & { place: string; dayId?: string }>('PLA_TICKET', {
  records: call =>
    ticketsOf(call.world).map(ticket => ({
      ...ticket,
      place: workplaceOf(call.world, ticket),
      dayId: bound(call, ticket),
    })),
  place: ({ place }) => place,
  fields: {
    ID: ['', ({ id }) => id],
    TICKET_NO: ['票号', ({ ticketNo }) => ticketNo],
    STATUS: ['票状态', ({ status }) => status, 'TicketStatus'],
    TYPE: ['票种类型', ({ type }) => type, 'TicketType'],
    CATEGORY: ['', ({ kind }) => kind],
    BEGIN_TIME: ['开始时间', ({ beginTime }) => beginTime],
    END_TIME: ['结束时间', ({ endTime }) => endTime],
    SIGN_TIME: ['签发时间', ({ signTime }) => signTime],
    DIRECTOR_NAME: ['负责人', ({ directorName }) => directorName],
    SIGNER_NAME: ['签发人', ({ signerName }) => signerName],
    LOCATION: ['作业地点', ({ location }) => location],
    PLAN_ID: ['', ({ dayId }) => dayId],
    DATA_SOURCE: ['', ({ dataSource }) => dataSource],
    WORK_CHARACTER: ['', ({ workCharacter }) => workCharacter],
  },
  conditions: {
    TIME: ({ beginTime, endTime }, asked, { now }) => isWithin(asked, now, beginTime, endTime),
  },
  sums: { COUNT: () => 1 },
})
