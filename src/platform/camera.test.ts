import { expect, it } from 'vitest'
import { closeCamera } from './camera'

it('lets go of all that waits for the end of a closed camera', () => {
  const track = { onended: () => 'the page', stop: () => undefined }
  closeCamera({ getTracks: () => [track] } as unknown as MediaStream)
  expect(track.onended).toBeNull()
})
