import 'vant/lib/index.css'
import './style.css'
import { createApp } from 'vue'
import App from './App.vue'
import { loadConfig } from './common/config'
import { installBackKey } from './host/backKey'
import { installOffline } from './host/offline'
import { installPages, openWindow } from './host/windows'
import { findPage } from './pages'

const launchPage = 'models/login/login'

// The first page is fetched along with the settings, not after them.
await Promise.allSettled([loadConfig(), findPage(launchPage)?.load()])
installPages(findPage)
installBackKey()
createApp(App).mount('#app')
openWindow(launchPage, {}, { animation: 'none' })
installOffline()
