import { expect, it, vi } from 'vitest'
import { overlays } from '@/platform/ui'

vi.mock('@/platform/pages/stack', () => ({ open: vi.fn() }))
const { explainClosed } = await import('./permissions')

it.each([
  ['NotReadableError', '正被其他应用占用'],
  ['NotAllowedError', '请在系统设置中允许'],
])('says after a %s of the camera: %s', async (name, text) => {
  const told = explainClosed('相机', new DOMException('', name))
  expect(overlays.dialogs[0]!.content).toContain(text)
  overlays.dialogs[0]!.answer(false)
  await told
})
