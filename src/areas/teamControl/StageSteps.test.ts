// @vitest-environment jsdom
import { mount } from '@vue/test-utils'
import { expect, it } from 'vitest'
import type { DailyPlan } from '@/common/records'
import StageSteps from './StageSteps.vue'

it('tells no time of a stage that was taken back, though the server keeps it', () => {
  const plan = { id: 'd', startTime: '2026-12-25 08:00:00', finishTime: '2026-12-25 11:00:00' } as DailyPlan
  const steps = mount(StageSteps, { props: { plan, done: 1, open: 1, leftIn: () => [] } })
  // With done at 1 only the first stage is over: its 08:00 is shown, and the 11:00 in finishTime
  // must not appear.
  expect(steps.findAll('small').map(time => time.text())).toEqual(['08:00'])
})
