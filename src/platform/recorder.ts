import { closeCamera } from './camera'

export type ClipKind = 'sound' | 'video'

export interface Clip {
  file: Blob
  extension: string
}

export interface Recorder {
  /** What the camera sees. */
  stream: MediaStream
  start: () => void
  stop: () => Promise<Clip>
  /** Settles when the system takes microphone or camera away, as for a call. What was recorded until then is still there. */
  interrupted: Promise<unknown>
  /** Lets go of microphone and camera. */
  cancel: () => void
}

const kinds: Record<ClipKind, { wanted: MediaStreamConstraints; types: Record<string, string> }> = {
  sound: { wanted: { audio: true }, types: { 'audio/mp4': 'm4a', 'audio/webm': 'weba' } },
  video: {
    wanted: {
      audio: true,
      video: { facingMode: 'environment', width: { ideal: 1280 }, height: { ideal: 720 } },
    },
    types: { 'video/mp4': 'mp4', 'video/webm': 'webm' },
  },
}

/** Opens the microphone, and for videos the camera. Rejects when they may not be used, or are in use. */
export async function openRecorder(kind: ClipKind): Promise<Recorder | undefined> {
  const { wanted, types } = kinds[kind]
  const stream = await navigator.mediaDevices?.getUserMedia(wanted)
  if (!stream) return undefined
  const type = Object.keys(types).find(each => MediaRecorder.isTypeSupported(each))
  const recorder = new MediaRecorder(stream, { mimeType: type, videoBitsPerSecond: 2_500_000 })
  const pieces: Blob[] = []
  recorder.ondataavailable = ({ data }) => pieces.push(data)
  const ended = new Promise(resolve => (recorder.onstop = resolve))
  const interrupted = new Promise(resolve => {
    recorder.onerror = resolve
    for (const track of stream.getTracks()) track.onended = track.onmute = resolve
  })
  const end = () => {
    if (recorder.state !== 'inactive') recorder.stop()
    closeCamera(stream)
  }
  return {
    stream,
    interrupted,
    start: () => recorder.start(1000),
    cancel: end,
    stop: async () => {
      end()
      await ended
      return { file: new Blob(pieces, { type }), extension: types[type ?? ''] ?? 'webm' }
    },
  }
}
