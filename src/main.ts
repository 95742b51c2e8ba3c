import { createPinia } from 'pinia'
import { createApp } from 'vue'
import 'vant/es/style/base.css'
import './app/theme.css'
import './components/kit.css'
import App from './app/App.vue'
import { tellDamage } from './app/damage'
import { firstShow, launch } from './app/lifecycle'
import { buttonsOf, registry } from './app/registry'
import TitleButtonView from './app/TitleButtonView.vue'
import { viewOf } from './app/views'
import { on } from './common/events'
import { resumeSession } from './common/session'
import { openStorage } from './common/storage'
import EmptyState from './components/list/EmptyState.vue'
import { onlyTab } from './platform/onlyTab'
import { startPages, useEvents } from './platform/pages'
import { within } from './platform/patience'
import { isOnSandbox } from './platform/sandbox'
import { settings } from './settings'

const alone = onlyTab().then(() => true)
if (!(await within(500, alone, false))) {
  const text = '应用已在另一个标签页打开，请回到那里继续。关闭那个标签页后，这里会自动打开'
  const notice = createApp(EmptyState, { text })
  notice.mount('#app')
  await alone
  notice.unmount()
}

const app = createApp(App).use(createPinia())
useEvents(on)
const damages = await openStorage()
resumeSession()
await launch()
startPages(
  { registry, buttonsOf, appName: settings.appName, view: viewOf, button: TitleButtonView },
  'pages/comm/index',
)
app.mount('#app')
firstShow()
void tellDamage(damages)
if (import.meta.env.DEV || import.meta.env.VITE_SAMPLES || isOnSandbox())
  (await import('./app/startAddress')).openStartAddress()
