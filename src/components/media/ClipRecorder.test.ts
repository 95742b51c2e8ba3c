// @vitest-environment jsdom
import { mount } from '@vue/test-utils'
import { expect, it, vi } from 'vitest'
import { overlays } from '@/platform/ui'

/**
 * Stands in until the interruption test puts the resolver of its own promise here.
 */
let takeAway = () => undefined as void
/**
 * One recorder shared by all tests. Its interruption never comes unless a test replaces the
 * promise before starting.
 */
const camera = {
  stream: {},
  interrupted: new Promise<void>(() => undefined),
  start: vi.fn(),
  cancel: vi.fn(),
  stop: vi.fn(async () => ({ file: new Blob(['x']), extension: 'mp4' })),
}
/**
 * While undefined, the recorder opens at once; a pending promise holds it back like a permission
 * question nobody has answered.
 */
let allow: Promise<unknown> | undefined
let hide = () => undefined as unknown
vi.mock('@/platform/recorder', () => ({ openRecorder: async () => (await allow, camera) }))
vi.mock('@/platform/pages', () => ({
  usePage: () => ({
    // Built on setInterval, so that the fake timers move the recorder's clock.
    every: (ms: number, work: () => void) => {
      const timer = setInterval(work, ms)
      return () => clearInterval(timer)
    },
  }),
  // Catches the component's callback, so that a test can play the app going to the background by
  // calling hide().
  onHide: (hidden: typeof hide) => (hide = hidden),
  useLayer: () => undefined,
  usePageOver: () => undefined,
}))
const { default: ClipRecorder } = await import('./ClipRecorder.vue')

/**
 * Mounts the recorder, asks it for a clip and presses start. Fake timers must be in place before
 * mounting, and each test restores the real ones at its end. The promise of the clip is handed
 * back unawaited, because it settles only when the recording has been accepted or cut short.
 */
async function start(kind: 'video' | 'sound', title: string) {
  vi.useFakeTimers()
  URL.createObjectURL = () => 'blob:'
  URL.revokeObjectURL = () => undefined
  // Forgets earlier calls but keeps the implementations, so counts such as "called once" hold for
  // one test alone.
  vi.clearAllMocks()
  const sheet = mount(ClipRecorder, { global: { stubs: { teleport: true, transition: true } } })
  const recorded = (sheet.vm as unknown as { record: (of: string) => Promise<unknown> }).record(kind)
  // Moves the clock by nothing, but lets waiting promises run.
  await vi.advanceTimersByTimeAsync(0)
  await sheet.get(`[aria-label=开始${title}]`).trigger('click')
  return { sheet, recorded }
}

// Each limit is tested from both sides: a video still runs after 19 seconds and has stopped after
// 20.
it.each([
  ['video', '录像', 20],
  ['sound', '录音', 600],
] as const)('ends a %s by itself (%s): after %i seconds', async (kind, title, seconds) => {
  const { sheet, recorded } = await start(kind, title)
  await vi.advanceTimersByTimeAsync((seconds - 1) * 1000)
  expect(camera.stop).not.toHaveBeenCalled()
  await vi.advanceTimersByTimeAsync(1000)
  expect(camera.stop).toHaveBeenCalledOnce()
  await sheet.get('.primary').trigger('click')
  expect(await recorded).toMatchObject({ extension: 'mp4' })
  vi.useRealTimers()
})

it('keeps what is being recorded when somebody goes back by mistake', async () => {
  const { sheet, recorded } = await start('sound', '录音')
  await sheet.get('[aria-label=关闭]').trigger('click')
  // Answers no to the question whether to give up, so the recording must go on and can be ended as
  // usual.
  overlays.dialogs[0]!.answer(false)
  await vi.advanceTimersByTimeAsync(0)
  await sheet.get('[aria-label=结束录音]').trigger('click')
  await vi.advanceTimersByTimeAsync(0)
  await sheet.get('.primary').trigger('click')
  expect(await recorded).toMatchObject({ extension: 'mp4' })
  vi.useRealTimers()
})

it('no longer asks whether to give up what a call has ended and the form has', async () => {
  const { sheet, recorded } = await start('sound', '录音')
  await sheet.get('[aria-label=关闭]').trigger('click')
  // No time has passed on the fake clock, hence 00:00:00 in the message. The clip arrives without
  // a press on the primary button, and the open question must have gone, leaving the message as
  // the only dialog.
  await hide()
  expect(await recorded).toMatchObject({ extension: 'mp4' })
  await vi.advanceTimersByTimeAsync(0)
  expect(overlays.dialogs.map(({ content }) => content)).toEqual([
    '录音被手机中断，未能录完，只保留了前 00:00:00',
  ])
  // The dialogs outlive the component. The next test compares the whole list, so it has to start
  // empty.
  overlays.dialogs = []
  expect(sheet.get('.veil').attributes('style')).toContain('none')
  vi.useRealTimers()
})

it('stops the clock when the system takes the microphone away, and keeps what was said until then', async () => {
  // Must be replaced before start, as the component gets the promise with the camera.
  camera.interrupted = new Promise(resolve => (takeAway = resolve))
  const { sheet, recorded } = await start('sound', '录音')
  await vi.advanceTimersByTimeAsync(3000)
  takeAway()
  // Five more seconds pass after the interruption, yet the timer and the duration must stay at
  // three.
  await vi.advanceTimersByTimeAsync(5000)
  expect(sheet.get('[role=timer]').text()).toBe('00:00:03')
  expect(overlays.dialogs.map(({ content }) => content)).toEqual([
    '录音被手机中断，未能录完，只保留了前 00:00:03',
  ])
  overlays.dialogs = []
  await sheet.get('.primary').trigger('click')
  expect(await recorded).toMatchObject({ duration: '00:00:03' })
  vi.useRealTimers()
})

it('lets go of a camera that is allowed when its page has gone', async () => {
  let yes = () => undefined as void
  allow = new Promise<void>(resolve => (yes = resolve))
  const { sheet } = await start('sound', '录音')
  // The order matters: the page goes while the permission is pending, and only then is it granted.
  // The camera that arrives late has to be cancelled.
  sheet.unmount()
  yes()
  await vi.advanceTimersByTimeAsync(0)
  expect(camera.cancel).toHaveBeenCalledOnce()
  vi.useRealTimers()
})
