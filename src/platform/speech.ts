import { Capacitor, registerPlugin, type PluginListenerHandle } from '@capacitor/core'

/** All that was said so far, again and again; the last time it says that the phone has stopped listening. */
type Heard = (text: string, isOver: boolean) => void

interface SpeechPlugin {
  /** Fails where the phone has no recognition or the user refused. */
  start: (options: { language: string }) => Promise<void>
  stop: () => Promise<void>
  addListener: (
    event: 'heard',
    tell: (heard: { text: string; isOver: boolean }) => void,
  ) => Promise<PluginListenerHandle>
}
const Speech = registerPlugin<SpeechPlugin>('Speech')
const language = 'zh-CN'

/** What browsers with recognition have. */
interface Recognition {
  lang: string
  continuous: boolean
  interimResults: boolean
  start: () => void
  stop: () => void
  onstart: () => void
  onend: () => void
  onresult: (event: { results: Iterable<Iterable<{ transcript: string }>> }) => void
}
type Recognitions = Partial<
  Record<'SpeechRecognition' | 'webkitSpeechRecognition', (new () => Recognition) | undefined>
>

function listenInBrowser(heard: Heard): Promise<() => void> {
  const { SpeechRecognition, webkitSpeechRecognition } = window as Recognitions
  const Known = SpeechRecognition ?? webkitSpeechRecognition
  if (!Known) return Promise.reject(new Error('no speech recognition'))
  return new Promise((resolve, reject) => {
    const recognition = new Known()
    let text = ''
    Object.assign(recognition, { lang: language, continuous: true, interimResults: true })
    recognition.onresult = ({ results }) => {
      text = [...results].map(([best]) => best?.transcript ?? '').join('')
      heard(text, false)
    }
    recognition.onstart = () => resolve(() => recognition.stop())
    recognition.onend = () => {
      heard(text, true)
      reject(new Error('it never began'))
    }
    recognition.start()
  })
}

async function listenOnPhone(heard: Heard): Promise<() => void> {
  const listener = await Speech.addListener('heard', ({ text, isOver }) => {
    heard(text, isOver)
    if (isOver) void listener.remove()
  })
  await Speech.start({ language }).catch(error => {
    void listener.remove()
    throw error
  })
  return () => void Speech.stop()
}

/** Listens until the returned function ends it. Nothing where the phone can't, or may not. */
export const listen = (heard: Heard): Promise<(() => void) | undefined> =>
  (Capacitor.isNativePlatform() ? listenOnPhone : listenInBrowser)(heard).catch(() => undefined)
