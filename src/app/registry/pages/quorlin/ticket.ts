/*
 * Registers pages for different kinds of work ticket, opened by a ticketId. lowPressure and
 * jobCard take a workCharacter as well, and ticketCardSheet stands apart: it gets JSON in paramet,
 * with a $type beside the ticket number.
 */
import { pagesIn } from '../../entry'

export default pagesIn('pages/quorlin/ticket', {
  roadGate: { title: '道闸票', buttons: ['help'], example: 'ticketId=GZP1' },
  distribution: { title: '配电第一种工作票', buttons: ['help'], example: 'ticketId=GZP2' },
  lowPressure: { title: '低压工作票', buttons: ['help'], example: 'ticketId=GZP3&workCharacter=040515' },
  jobCard: { title: '工作卡', buttons: ['help'], example: 'ticketId=GZP4&workCharacter=040101' },
  infrastructure: { title: '基建票', buttons: ['help'], example: 'ticketId=GZP5' },
  distributionQuv: { title: '配电第二种工作票', buttons: ['help'], example: 'ticketId=GZP6' },
  ticketCardSheet: {
    title: '票卡单详情',
    buttons: ['help'],
    example: 'paramet={"$type":"TICKET_SIGN","ticketNo":"云低票2026-12-0117","directorName":"周明远"}',
  },
})
