import { createPinia } from 'pinia'
import { createApp } from 'vue'
import 'vant/lib/index.css'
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
import { startPages, useEvents } from './platform/pages'
import { settings } from './settings'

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
if (import.meta.env.DEV || import.meta.env.VITE_SAMPLES)
  (await import('./app/startAddress')).openStartAddress()
