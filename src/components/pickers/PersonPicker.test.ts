// @vitest-environment jsdom
import { flushPromises, mount } from '@vue/test-utils'
import { expect, it, vi } from 'vitest'
import type { PersonPickItem } from '@/common/records'
import { done } from '@/common/result'

/**
 * Read anew at every request, so a test fills it before opening the picker.
 */
const server = vi.hoisted(() => ({ people: [] as PersonPickItem[] }))
vi.mock('@/common/httpServiceZQ', async original => ({
  ...(await original<object>()),
  // Nobody is registered as qualified.
  get: async (_: string, { tctpTitle }: { tctpTitle?: string }) =>
    done(tctpTitle ? { items: [], total: 0 } : { items: server.people, total: server.people.length }),
}))
vi.mock('@/platform/visible', () => ({ whenVisible: () => () => undefined }))
/**
 * Imported after the mocks are declared, so the picker gets the replaced server and visibility.
 */
const { default: PersonPicker } = await import('./PersonPicker.vue')

/**
 * Mounts the picker and calls the exposed method named by how. Its promise is not awaited, since
 * it waits for a choice; flushing lets the first list arrive instead.
 */
async function opened(question: object, how = 'pick') {
  const picker = mount(PersonPicker, { global: { stubs: { teleport: true, transition: true } } })
  void (picker.vm as unknown as Record<string, (question: object) => void>)[how]!(question)
  await flushPromises()
  return picker
}

it('tells people of the same name apart by account and whole path', async () => {
  const of = (id: string, name: string, city: string) => ({
    ...{ id, name, userAccount: `yx${id}`, groupPathName: `省公司/${city}/配电运检部/配电一班` },
  })
  // Two share a name and differ in account and city; the third is alone with his.
  server.people = [of('1', '黄涛', '云溪'), of('2', '黄涛', '青岚'), of('3', '林小川', '云溪')]
  const picker = await opened({ code: 'CODE_PLAN_PERSON' })
  // Only the namesakes get account and full path. The third keeps the short note, whose path
  // leaves out the province at its front.
  expect(picker.findAll('.pick-row small').map(note => note.text())).toEqual([
    'yx1 省公司/云溪/配电运检部/配电一班',
    'yx2 省公司/青岚/配电运检部/配电一班',
    '云溪/配电运检部/配电一班',
  ])
})

it('tells chosen people of the same name apart', async () => {
  const chosen = ['1', '2'].map(id => ({ id, name: '黄涛', userAccount: `yx${id}` }))
  const picker = await opened(
    { selected: [...chosen, { id: '3', name: '林小川', userAccount: 'yx3' }] },
    'pickSeveral',
  )
  // The first chip is the switch for the own team, not a person. An account follows only the names
  // that occur twice.
  expect(picker.findAll('.chip.on').map(chip => chip.text())).toEqual([
    '查本班',
    '黄涛 yx1',
    '黄涛 yx2',
    '林小川',
  ])
})

it('says how to go on where nobody is registered as qualified', async () => {
  server.people = []
  const picker = await opened({ code: 'CODE_PLAN_LEADER_PERSON', qualification: 'DIRECTOR' })
  expect(picker.text()).toContain('没有具备该资质的人员，可取消勾选后点查询')
  // Taking the tick away does not search by itself: the text asks for a press on the query button.
  // The submit then asks without the qualification, and since the server has no people at all, the
  // answer changes to nobody found.
  await picker.get('input[type=checkbox]').setValue(false)
  expect(picker.text()).toContain('请点查询')
  await picker.get('form').trigger('submit')
  await flushPromises()
  expect(picker.text()).toContain('没有找到人员')
})
