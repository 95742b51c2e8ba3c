/*
 * Brings the app up in a fixed order: first it waits to be the only tab, then it opens the
 * storage, resumes the session and runs the launch steps, and only then are pages started and the
 * app mounted. While one of the first two waits drags on, a small app of its own shows a notice in
 * `#app`, the element the real one takes over later.
 */
import { createPinia } from 'pinia'
import { createApp } from 'vue'
import 'vant/es/style/base.css'
import './app/theme.css'
import './components/kit.css'
import App from './app/App.vue'
import { tellDamage } from './app/damage'
import { firstShow, launch } from './app/lifecycle'
import './app/queues'
import { buttonsOf, registry } from './app/registry'
import TitleButtonView from './app/TitleButtonView.vue'
import { firstPage, viewOf } from './app/views'
import { on } from './common/events'
import { resumeSession } from './common/session'
import { openStorage, type Damage } from './common/storage'
import EmptyState from './components/list/EmptyState.vue'
import { onlyTab } from './platform/onlyTab'
import { startPages, useEvents } from './platform/pages'
import { pause, within } from './platform/patience'
import { isOnSandbox } from './platform/sandbox'
import { settings } from './settings'

/** Tells what the start waits for. */
async function showing<T>(text: string, awaited: Promise<T>): Promise<T> {
  const notice = createApp(EmptyState, { text })
  notice.mount('#app')
  const value = await awaited
  // Frees `#app` before the caller goes on, since the next notice or the app itself is mounted
  // there.
  notice.unmount()
  return value
}
/**
 * Calls itself after each failure, a second apart, so it settles only once the storage has opened.
 */
const reopenStorage = (): Promise<Damage[]> => pause(1000).then(openStorage).catch(reopenStorage)

async function start(): Promise<void> {
  // Turned into `true` to be told apart from the `false` that stands for half a second without an
  // answer.
  const alone = onlyTab().then(() => true)
  if (!(await within(500, alone, false)))
    await showing('应用已在另一个标签页打开，请回到那里继续。关闭那个标签页后，这里会自动打开', alone)

  const app = createApp(App).use(createPinia())
  useEvents(on)
  const damages = await openStorage().catch(() =>
    showing('暂时无法读取本机保存的数据，正在重试。如果长时间没有反应，请重新打开应用', reopenStorage()),
  )
  resumeSession()
  await launch()
  startPages(
    { registry, buttonsOf, appName: settings.appName, view: viewOf, button: TitleButtonView },
    firstPage,
  )
  app.mount('#app')
  firstShow()
  // Damage found while opening is told only now, with the app mounted to show it.
  void tellDamage(damages)
  if (import.meta.env.DEV || import.meta.env.VITE_SAMPLES || isOnSandbox())
    (await import('./app/startAddress')).openStartAddress()
}

// Not awaited here: the pages share this file, and would wait for it too.
void start()
