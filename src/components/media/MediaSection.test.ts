// @vitest-environment jsdom
import { mount } from '@vue/test-utils'
import { expect, it, vi } from 'vitest'
import { nextTick } from 'vue'
import { markField } from '@/composables/useMark'
import MediaSection from './MediaSection.vue'

it('names the photo that a check missed until it is there', async () => {
  // Nothing is laid out here.
  vi.spyOn(HTMLElement.prototype, 'offsetParent', 'get').mockReturnValue(document.body)
  // jsdom has no scrollIntoView, and calling it would throw.
  HTMLElement.prototype.scrollIntoView = () => undefined
  const section = mount(MediaSection, { props: { title: '现场采集', must: true, have: 0 } })
  const told = () => section.find('[role=alert]').exists()
  markField('现场采集', '请上传现场采集图片')
  await nextTick()
  // The camera was opened, and left.
  await section.trigger('click')
  // The click alone must not clear the message, as have is still 0. Only the arrival of a photo
  // does, below.
  expect(told()).toBe(true)
  await section.setProps({ have: 1 })
  expect(told()).toBe(false)
})
