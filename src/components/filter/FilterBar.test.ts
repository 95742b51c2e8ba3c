// @vitest-environment jsdom
import { mount } from '@vue/test-utils'
import { expect, it, vi } from 'vitest'
import { ref } from 'vue'

// The picker draws nothing here; these tests are about the bar alone.
vi.mock('@/components/pickers/AnyPicker.vue', () => ({ default: { render: () => null } }))
// The real place is empty until something sets it; here it is there from the start.
vi.mock('./conditionsPlace', () => ({ useConditionsPlace: () => ref(document.body) }))
/**
 * Imported after the mocks, so that the bar gets the mocked modules.
 */
const { default: FilterBar } = await import('./FilterBar.vue')
const { fixed, pairs } = await import('./fields')

it('takes away a condition that the page began with, as no drawer stands behind it', async () => {
  // pairs gives 全部 an empty value and 未巡视 the text '0', which is not empty and so counts as a
  // condition.
  const bar = mount(FilterBar, {
    props: { fields: [fixed('巡视状态', 'status', pairs('全部= 未巡视=0'))], modelValue: { status: '0' } },
    global: { stubs: { teleport: true } },
  })
  await bar.get('[aria-label=去掉未巡视]').trigger('click')
  // The key stays with an empty text instead of vanishing; toQuery leaves such a key out of the
  // request. The one search that follows shows that taking a condition away searches at once.
  expect(bar.emitted('update:modelValue')).toEqual([[{ status: '' }]])
  expect(bar.emitted('search')).toHaveLength(1)
})

it('keeps a text that the page was opened with, as a bar has no field to write it again', () => {
  const bar = mount(FilterBar, {
    props: { fields: [{ kind: 'text', label: '组织', key: 'unit' }], modelValue: { unit: '配电一班' } },
    global: { stubs: { teleport: true } },
  })
  expect(bar.text()).toContain('配电一班')
  // The label of each button that removes a condition begins with 去掉, so none may be found beside
  // the text.
  expect(bar.find('[aria-label^=去掉]').exists()).toBe(false)
})
