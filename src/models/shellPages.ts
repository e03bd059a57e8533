import type { Pages } from '@/host/windows'

export const shellPages: Pages = {
  'models/login/login': { load: () => import('./login/login.vue') },
}
