import type { World } from '.'
import type { Json } from '../server/routes'
import { ticketsOf } from './tickets'

/** What the tools of a work ticket go through. */
export interface ToolTicket extends Json {
  workTicket: string
  places: (Json & { noteNumber: string; applianceId?: string; dismantleBy?: string })[]
  needs: { stationName: string; categoryName: string; voltage?: string; requestNum: number }[]
  members: (Json & { id: string; account?: string; userType: number })[]
}

export const toolTicketsOf = (world: World): ToolTicket[] =>
  world.part('toolTickets', () =>
    ticketsOf(world)
      .filter(ticket => ticket.groundwireCount)
      .map((ticket): ToolTicket => {
        const station = { stationName: '配电一班1号库房', voltage: '10kV' }
        return {
          workTicket: ticket.ticketNo,
          functionDate: `${String(ticket.signTime)}:00`,
          chargePerson: ticket.directorName,
          workTicketStatus: 2,
          // The service tells them this way round.
          workStartTime: ticket.endTime,
          workEndTime: ticket.beginTime,
          orgName: ticket.teamName,
          places: [22, 24].map(pole => ({
            noteNumber: `DX-0${pole}`,
            workPlace: `10kV 东线 ${pole} 号杆`,
            voltage: '10kV',
          })),
          needs: [
            { ...station, categoryName: '携带型短路接地线', requestNum: 2 },
            { ...station, categoryName: '验电器', requestNum: 1 },
          ],
          members: [{ id: 'C1', orgName: ticket.teamName, userRealname: ticket.directorName, userType: 2 }],
        }
      }),
  )
