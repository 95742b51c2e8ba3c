// @vitest-environment jsdom
import { mount } from '@vue/test-utils'
import { expect, it, vi } from 'vitest'
import { mediaTypes } from '@/common/media'
import MediaChooser from './MediaChooser.vue'

/**
 * Mock factories are moved above the imports, so what they use must be created by vi.hoisted to
 * exist by then. By default ask answers no, and nothing is deleted.
 */
const { ask, toast, kept, camera } = vi.hoisted(() => ({
  ask: vi.fn(async () => false),
  toast: vi.fn(),
  kept: [] as unknown[],
  camera: { close: (_: object[]) => {} },
}))
vi.mock('@/platform/ui', async original => ({ ...(await original<object>()), ask, toast }))
vi.mock('@/common/util/permissions', () => ({
  // The camera stays open until the test calls camera.close with the photos taken.
  takePhoto: () => new Promise(resolve => (camera.close = resolve)),
}))
vi.mock('@/common/util/newMedia', () => ({ newPhoto: async (photo: unknown) => photo }))
const saveDrafts = vi.hoisted(() => vi.fn(async () => {}))
vi.mock('@/composables/useDraft', () => ({ saveDrafts }))
vi.mock('@/common/util/album', () => ({ savePhotoToSSP: async (items: []) => void kept.push(...items) }))
vi.mock('@/platform/pages', async original => ({ ...(await original<object>()), usePage: () => ({}) }))
vi.mock('@/composables/useMediaUrls', () => ({ useMediaUrls: () => () => '' }))

it('tells what becomes of a photo that is taken out: the server keeps its own until the next upload', async () => {
  const photos = ['here', 'there'].map(fileId => ({ fileId, type: mediaTypes.photo }))
  const chooser = mount(MediaChooser, {
    props: { modelValue: photos, isStored: ({ fileId }) => fileId === 'there' },
    global: { stubs: { ClipRecorder: true } },
  })
  // Since each question is answered no, both photos stay and the buttons found at the beginning
  // remain valid. The questions come in the order of the photos: the one not stored first, then
  // the stored one.
  for (const button of chooser.findAll('[aria-label=删除]')) await button.trigger('click')
  expect(ask.mock.calls).toMatchObject([
    [{ content: '删除后无法恢复，是否删除？' }],
    [{ content: '上传后才会删除，是否删除？' }],
  ])
})

it('keeps a photo in the album, and says so, where nothing can be added any more', async () => {
  const chooser = mount(MediaChooser, {
    props: { modelValue: [] },
    global: { stubs: { ClipRecorder: true } },
  })
  await chooser.find('.add').trigger('click')
  // The form goes while the camera is still open, so the photo comes back to a chooser that can no
  // longer take it.
  chooser.unmount()
  const photo = { filePath: 'new' }
  camera.close([photo])
  await vi.waitFor(() => expect(toast.mock.calls[0]?.[0]).toContain('已存入随手拍相册'))
  expect(kept).toEqual([photo])
})

it('has a new photo safe in its form before the album gets its copy: the phone may end the app meanwhile', async () => {
  const chooser = mount(MediaChooser, {
    props: { modelValue: [], keepInAlbum: true },
    global: { stubs: { ClipRecorder: true } },
  })
  // The list of kept photos is shared with the test before, so only its growth counts.
  const before = kept.length
  // Saving the draft never finishes here, which holds the chooser at the step before the album.
  saveDrafts.mockImplementationOnce(() => new Promise(() => {}))
  await chooser.find('.add').trigger('click')
  camera.close([{ filePath: 'new' }])
  await vi.waitFor(() => expect(chooser.emitted('update:modelValue')).toHaveLength(1))
  // Gives a copy made too early one turn of the event loop to show up; without it the check could
  // pass too soon.
  await new Promise(resolve => setTimeout(resolve))
  expect(kept).toHaveLength(before)
})
