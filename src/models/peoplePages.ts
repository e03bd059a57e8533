import type { Pages } from '@/host/windows'

/** The user's own pages, the people and what they send. */
export const peoplePages: Pages = {
  'models/main/message': { load: () => import('./main/message.vue') },
  'models/main/contacts': { load: () => import('./main/contacts.vue') },
  'models/main/individual': { load: () => import('./main/individual.vue') },
  'models/individual/personalInformation': { load: () => import('./individual/personalInformation.vue') },
  'models/individual/revise': { load: () => import('./individual/revise.vue') },
  'models/individual/contactUs': { load: () => import('./individual/contactUs.vue') },
  'models/emergencyRepair/newsTask': { load: () => import('./emergencyRepair/newsTask.vue') },
  'models/notice/noticeList': { load: () => import('./notice/noticeList.vue') },
  'models/notice/noticeDetail': { load: () => import('./notice/noticeDetail.vue') },
}
