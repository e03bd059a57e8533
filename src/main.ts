import 'vant/lib/index.css'
import './style.css'
import { createApp } from 'vue'
import App from './App.vue'
import { loadConfig } from './common/config'
import { installOffline } from './host/offline'
import { installBackKey, installPages, openWindow } from './host/windows'
import { findPage } from './pages'

await loadConfig()
installPages(findPage)
installBackKey()
createApp(App).mount('#app')
openWindow('models/login/login', 'login', {}, { animation: 'none' })
installOffline()
