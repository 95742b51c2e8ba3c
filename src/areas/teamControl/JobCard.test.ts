// @vitest-environment jsdom
import { mount } from '@vue/test-utils'
import { expect, it } from 'vitest'
import type { DailyPlan } from '@/common/records'
import JobCard from './JobCard.vue'

const card = (location: string) =>
  mount(JobCard, { props: { plan: { id: 'P1', content: '更换跌落式熔断器', location } as DailyPlan } })

it('a place that names every pole is folded, and all of it can be read', async () => {
  expect(card('东线 22 号杆').find('button').exists()).toBe(false)
  // Nine characters repeated 100 times make 900, against the 8 of the short place above, which
  // gets no button. One click on the button has to take the class away again.
  const long = card('东线 22 号杆、'.repeat(100))
  expect(long.classes()).toContain('brief')
  await long.get('button').trigger('click')
  expect(long.classes()).not.toContain('brief')
})
