/*
 * Plays the life of a draft against a storage held in memory: a form changes, `phone.hide()`
 * writes at once instead of after the 300 ms timer, and `withDraft` lays what was kept over a
 * record.
 */
import { nextTick, reactive, shallowRef } from 'vue'
import { beforeEach, expect, it, vi } from 'vitest'

const phone = vi.hoisted(() => ({ drafts: {} as Record<string, object>, hide: () => undefined }))
vi.mock('@/platform/pages', () => ({ onHide: (hide: () => undefined) => void (phone.hide = hide) }))
vi.mock('@/common/storage', () => ({
  read: () => phone.drafts,
  peek: () => phone.drafts,
  // The JSON round trip keeps a snapshot, so later changes to the form can't reach the stored
  // draft.
  change: async (_: string, next: (old: object) => Record<string, object>) =>
    void (phone.drafts = JSON.parse(JSON.stringify(next(phone.drafts)))),
}))
const { useDraft, withDraft } = await import('./useDraft')
beforeEach(() => void (phone.drafts = {}))

const record = { ownerId: 'u1', ownerName: '城东所', remark: '' }

it('gives up what was taken back, but nothing before the form is there', async () => {
  let isThere = true
  const form = reactive({ ...record })
  useDraft(
    'team',
    () => form,
    () => isThere && form.remark !== '',
    () => record,
    () => isThere,
  )
  const write = async (remark: string) => {
    form.remark = remark
    await nextTick()
    phone.hide()
  }
  await write('急')
  // Now `isChanged` and `isThere` are both false, so hiding neither writes nor deletes.
  isThere = false
  await write('')
  expect(withDraft('team', record).form.remark).toBe('急')
  isThere = true
  phone.hide()
  expect(phone.drafts).toEqual({})
})

it('still knows what was changed together after the record was loaded anew', async () => {
  const form = shallowRef(reactive({ ...record }))
  useDraft(
    'team',
    () => form.value,
    () => true,
    () => record,
  )
  // Both members change within one tick, so the watcher sees them in one run and bundles them.
  Object.assign(form.value, { ownerId: 'u2', ownerName: '城西所' })
  await nextTick()
  phone.hide()
  // A new form object makes the watcher read the bundles back from the draft.
  form.value = withDraft('team', record).form
  await nextTick()
  form.value.remark = '急'
  await nextTick()
  phone.hide()
  // Somebody else has chosen another owner meanwhile, of the same name.
  const { form: now, disputed } = withDraft('team', { ...record, ownerId: 'u3' })
  // Alone, `ownerName` would become 城西所, as the record still has the old name. Bundled with the
  // disputed `ownerId`, it waits for the choice, while `remark` is laid over.
  expect([now, disputed.length]).toEqual([{ ownerId: 'u3', ownerName: '城东所', remark: '急' }, 1])
})
