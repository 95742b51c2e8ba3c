// @vitest-environment jsdom
import { mount } from '@vue/test-utils'
import { expect, it, vi } from 'vitest'
import { mediaTypes } from '@/common/media'
import MediaChooser from './MediaChooser.vue'

const ask = vi.hoisted(() => vi.fn(async () => false))
vi.mock('@/platform/ui', async original => ({ ...(await original<object>()), ask }))
vi.mock('@/platform/pages', async original => ({ ...(await original<object>()), usePage: () => ({}) }))
vi.mock('@/composables/useMediaUrls', () => ({ useMediaUrls: () => () => '' }))

it('tells what becomes of a photo that is taken out: the server keeps its own until the next upload', async () => {
  const photos = ['here', 'there'].map(fileId => ({ fileId, type: mediaTypes.photo }))
  const chooser = mount(MediaChooser, {
    props: { modelValue: photos, isStored: ({ fileId }) => fileId === 'there' },
    global: { stubs: { ClipRecorder: true } },
  })
  for (const button of chooser.findAll('[aria-label=删除]')) await button.trigger('click')
  expect(ask.mock.calls).toMatchObject([
    [{ content: '删除后无法恢复，是否删除？' }],
    [{ content: '上传后才会删除，是否删除？' }],
  ])
})
