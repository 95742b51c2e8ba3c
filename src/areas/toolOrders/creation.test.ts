/*
 * Checks what `newForm` takes over from a task.
 */
import { expect, it } from 'vitest'
import { newForm } from './creation'

// Of several tickets the first is taken, and an empty list gives ''.
it.each([
  [{ ticketNo: ['T1', 'T2'], count: 2 }, 'T1', 2],
  [{ ticketNo: 'T1', groundwireCount: 3 }, 'T1', 3],
  [{ ticketNo: [] }, '', undefined],
])('a task names its ticket and its wires in several ways: %j', (task, ticket, count) => {
  expect(newForm(task)).toMatchObject({ workTicket: ticket, groundwireCount: count })
})

// A time of 16 characters gets ':00' added; the end already has 19 and stays as it is.
it('takes the times of the task, with the seconds that the service wants', () => {
  expect(newForm({ beginTime: '2026-12-24 08:30', endTime: '2026-12-24 17:30:15' })).toMatchObject({
    startTime: '2026-12-24 08:30:00',
    planEndTime: '2026-12-24 17:30:15',
  })
})
