/*
 * Maps the login, question and main addresses to loaders that import a page's component only when
 * called.
 */
import type { Pages } from '@/host/windows'

export const shellPages: Pages = {
  'models/login/login': { load: () => import('./login/login.vue') },
  'models/login/question': { load: () => import('./login/question.vue') },
  'models/main/main': { load: () => import('./main/main.vue') },
  'models/main/index': { load: () => import('./main/index.vue') },
}
