/*
 * Resolves an address to the page that is shown there. The table is built once, when this module
 * loads, from fixed entries, the task and signature pages, and one entry for each review queue and
 * report query; those share a component and differ in the prop they hand it. `findPage` looks in
 * the table first and leaves other addresses to `findFormPage`. Where two entries have the same
 * address the later one wins without an error, so a new address must not repeat one that is
 * already there.
 */
import type { Page, Pages, Params } from '@/host/windows'
import NewsTask from '@/models/emergencyRepair/newsTask.vue'
import ElevatorDetails from '@/models/equipment/elevatorDetails.vue'
import ElevatorList from '@/models/equipment/elevatorList.vue'
import LiftDetail from '@/models/equipment/liftDetail.vue'
import LiftReports from '@/models/equipment/LiftReports.vue'
import MaintenanceRecord from '@/models/equipment/maintenanceRecord.vue'
import MaintenanceRecordDetail from '@/models/equipment/maintenanceRecordDetail.vue'
import Plat from '@/models/equipment/plat.vue'
import ContactUs from '@/models/individual/contactUs.vue'
import PersonalInformation from '@/models/individual/personalInformation.vue'
import Revise from '@/models/individual/revise.vue'
import Question from '@/models/login/question.vue'
import Contacts from '@/models/main/contacts.vue'
import Index from '@/models/main/index.vue'
import Individual from '@/models/main/individual.vue'
import Main from '@/models/main/main.vue'
import Message from '@/models/main/message.vue'
import Address from '@/models/map/address.vue'
import Position from '@/models/map/position.vue'
import { taskPages } from '@/models/myTasks/pages'
import NoticeDetail from '@/models/notice/noticeDetail.vue'
import NoticeList from '@/models/notice/noticeList.vue'
import { findFormPage } from '@/models/reportModel/pages'
import { signaturePages } from '@/models/reportModel/signaturePad/pages'
import { reportQueries } from '@/models/reportQuery/queries'
import ReportQuery from '@/models/reportQuery/ReportQuery.vue'
import { reviewQueues } from '@/models/reviewQueue/queues'
import ReviewQueue from '@/models/reviewQueue/ReviewQueue.vue'

/** Every page behind the login, apart from the forms. */
const pages: Pages = {
  'models/login/question': { component: Question },

  'models/main/main': { component: Main },
  'models/main/index': { component: Index },
  'models/main/message': { component: Message },
  'models/main/contacts': { component: Contacts },
  'models/main/individual': { component: Individual },

  ...taskPages,

  // The queues of those who check, and the searches for their papers.
  ...Object.fromEntries(reviewQueues.map((queue) => [queue.page, { component: ReviewQueue, props: { queue } }])),
  ...Object.fromEntries(reportQueries.map((query) => [query.page, { component: ReportQuery, props: { query } }])),
  'models/reportQuery/selfCheckReportQuery': { component: ReportQuery },

  ...signaturePages,

  'models/equipment/elevatorList': { component: ElevatorList },
  'models/equipment/elevatorDetails': { component: ElevatorDetails },
  'models/equipment/equipmentReport': { component: LiftReports, props: { repeated: false } },
  'models/equipment/equipmentFjReport': { component: LiftReports, props: { repeated: true } },

  'models/individual/personalInformation': { component: PersonalInformation },
  'models/individual/revise': { component: Revise },
  'models/individual/contactUs': { component: ContactUs },
  'models/emergencyRepair/newsTask': { component: NewsTask },
  'models/notice/noticeList': { component: NoticeList },
  'models/notice/noticeDetail': { component: NoticeDetail },

  // No menu leads here yet.
  'models/equipment/liftDetail': { component: LiftDetail },
  'models/equipment/maintenanceRecord': { component: MaintenanceRecord },
  'models/equipment/maintenanceRecordDetail': { component: MaintenanceRecordDetail },
  'models/equipment/plat': { component: Plat },
  'models/map/address': { component: Address },
  'models/map/position': { component: Position },
}

/** Finds the page at an address; addresses that the server names may end in ".html". */
export async function findPage(address: string, params: Params): Promise<Page | undefined> {
  // The table's keys have no ending, so `models/main/main.html` has to become `models/main/main`
  // to be found. Only an ending at the very end is cut: with a query behind it, the address stays
  // as it is and misses the table.
  const name = address.replace(/\.html$/, '')
  // `hasOwn` keeps names that every object inherits, such as `constructor`, from passing for
  // pages. `params` matter only to the forms; a page from the table comes with the props fixed
  // there. As the function is async, callers get a promise in both cases.
  return Object.hasOwn(pages, name) ? pages[name] : findFormPage(name, params)
}
