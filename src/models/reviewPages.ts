import type { Pages } from '@/host/windows'
import { reportQueries } from './reportQuery/queries'
import { reviewQueues } from './reviewQueue/queues'

/** The queues of those who check, the searches for their papers, and what is known of a lift. */
export const reviewPages: Pages = {
  ...Object.fromEntries(reviewQueues.map((queue) => [queue.page, { load: () => import('./reviewQueue/ReviewQueue.vue'), props: { queue } }])),
  ...Object.fromEntries(reportQueries.map((query) => [query.page, { load: () => import('./reportQuery/ReportQuery.vue'), props: { query } }])),
  'models/reportQuery/selfCheckReportQuery': { load: () => import('./reportQuery/ReportQuery.vue') },

  'models/equipment/elevatorList': { load: () => import('./equipment/elevatorList.vue') },
  'models/equipment/elevatorDetails': { load: () => import('./equipment/elevatorDetails.vue') },
  'models/equipment/equipmentReport': { load: () => import('./equipment/LiftReports.vue'), props: { repeated: false } },
  'models/equipment/equipmentFjReport': { load: () => import('./equipment/LiftReports.vue'), props: { repeated: true } },

  // No page of the app leads here; links from outside do.
  'models/equipment/liftDetail': { load: () => import('./equipment/liftDetail.vue') },
  'models/equipment/maintenanceRecord': { load: () => import('./equipment/maintenanceRecord.vue') },
  'models/equipment/maintenanceRecordDetail': { load: () => import('./equipment/maintenanceRecordDetail.vue') },
  'models/equipment/plat': { load: () => import('./equipment/plat.vue') },
  'models/map/address': { load: () => import('./map/address.vue') },
  'models/map/position': { load: () => import('./map/position.vue') },
}
