/*
 * Finds the page of a re-inspection by its name and gives it the form of its region. `repeats`,
 * where given, is the form of the inspection that is repeated. A name that isn't in `pages` gives
 * undefined instead of an error.
 */
import type { Page } from '@/host/windows'
import type { RecordForm } from '../engine/form/form'
import { reinspectionForm } from './reinspection'
import ReinspectionPage from './ReinspectionPage.vue'
import ReinspectionRecord from './ReinspectionRecord.vue'
import ReinspectionReport from './ReinspectionReport.vue'

const pages = { liftRecordFJ: ReinspectionPage, liftRecordFJDetail: ReinspectionRecord, liftReportFJDetail: ReinspectionReport }

/** One set of pages serves every region and every kind of lift. */
export const reinspectionPage = (region: string, name: string, repeats?: RecordForm): Page | undefined =>
  name in pages ? { component: pages[name as keyof typeof pages], props: { form: reinspectionForm(region, repeats) } } : undefined
