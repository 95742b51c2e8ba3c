import { createPinia } from 'pinia'
import { createApp } from 'vue'
import 'vant/lib/index.css'
import './app/theme.css'
import App from './app/App.vue'
import { registry } from './app/registry'
import TitleButtonView from './app/TitleButtonView.vue'
import { viewOf } from './app/views'
import { on } from './common/events'
import { openStorage } from './common/storage'
import { startPages, useEvents } from './platform/pages'

const app = createApp(App).use(createPinia())
useEvents(on)
await openStorage()
startPages({ registry, appName: 'Velmar安全', view: viewOf, button: TitleButtonView }, 'pages/comm/index')
app.mount('#app')
