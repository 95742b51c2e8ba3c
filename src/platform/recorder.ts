export interface Recording {
  sound: Blob
  extension: string
}

export interface Recorder {
  stop: () => Promise<Recording>
  cancel: () => void
}

/** Records the microphone. Nothing when there is none or it may not be used. */
export async function record(): Promise<Recorder | undefined> {
  const stream = await navigator.mediaDevices?.getUserMedia({ audio: true }).catch(() => undefined)
  if (!stream) return undefined
  const type = ['audio/mp4', 'audio/webm'].find(each => MediaRecorder.isTypeSupported(each))
  const recorder = new MediaRecorder(stream, { mimeType: type })
  const pieces: Blob[] = []
  recorder.ondataavailable = ({ data }) => pieces.push(data)
  recorder.start(1000)
  const ended = new Promise(resolve => (recorder.onstop = resolve))
  const end = () => {
    if (recorder.state !== 'inactive') recorder.stop()
    for (const track of stream.getTracks()) track.stop()
  }
  return {
    cancel: end,
    stop: async () => {
      end()
      await ended
      return { sound: new Blob(pieces, { type }), extension: type === 'audio/mp4' ? 'm4a' : 'webm' }
    },
  }
}
