import 'vant/lib/index.css'
import './style.css'
import { createApp } from 'vue'
import App from './App.vue'
import { loadConfig } from './common/config'
import { installBackKey } from './host/backKey'
import { installOffline } from './host/offline'
import { installPages, openWindow } from './host/windows'
import Login from './models/login/login.vue'

const launchPage = 'models/login/login'

await loadConfig()
// The other pages are fetched once somebody logs in.
installPages(async (address, params) => (address === launchPage ? { component: Login } : (await import('./pages')).findPage(address, params)))
installBackKey()
createApp(App).mount('#app')
openWindow(launchPage, {}, { animation: 'none' })
installOffline()
