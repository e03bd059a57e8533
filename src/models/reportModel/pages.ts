import { formWindow } from '@/common/pageAddress'
import type { Page, Pages, Params } from '@/host/windows'
import type { RecordForm } from './engine/form/form'
import RecordPage from './engine/page/RecordPage.vue'
import RecordView from './engine/paper/RecordView.vue'
import ReportView from './engine/paper/ReportView.vue'
import SelfCheckView from './engine/paper/SelfCheckView.vue'
import { letters } from './letters/letters'
import LetterPage from './letters/LetterPage.vue'
import LetterView from './letters/LetterView.vue'

/** The forms of region 140000, by inspection (DJ periodic, JJ supervision) and kind of lift. Those of every other region follow from them. */
const forms = {
  DJ: async () => (await import('./140000/periodicTraction')).liftRecordDJ,
  DJWu: async () => (await import('./140000/periodicMachineRoomless')).liftRecordDJWu,
  DJZd: async () => (await import('./140000/periodicEscalator')).liftRecordDJZd,
  DJZW: async () => (await import('./140000/periodicDumbwaiter')).liftRecordDJZW,
  JJ: async () => (await import('./140000/supervisionTraction')).liftRecordJJ,
  JJWu: async () => (await import('./140000/supervisionMachineRoomless')).liftRecordJJWu,
  JJZd: async () => (await import('./140000/supervisionEscalator')).liftRecordJJZd,
  JJZW: async () => (await import('./140000/supervisionDumbwaiter')).liftRecordJJZW,
} satisfies Record<string, () => Promise<RecordForm>>

type FormName = keyof typeof forms
export const formNames = Object.keys(forms) as FormName[]

/** What a region has otherwise. A form that it doesn't name is the same as in region 140000. */
export type Region = Partial<Record<FormName, (form: RecordForm) => RecordForm | Promise<RecordForm>>>

export const regions: Record<string, () => Promise<Region>> = {
  140000: async () => ({}),
  320000: async () => (await import('./320000')).default,
  360000: async () => (await import('./360000')).default,
  510000: async () => (await import('./510000')).default,
  510400: async () => (await import('./510000')).city510400,
  513400: async () => (await import('./510000')).default,
  650000: async () => (await import('./650000')).default,
}

/** A region's form, loaded when one of its pages opens. */
export async function loadForm(region: string, name: FormName): Promise<RecordForm> {
  const [form, differences] = await Promise.all([forms[name](), regions[region]!()])
  return differences[name]?.(form) ?? form
}

const views = { record: RecordPage, recordView: RecordView, reportView: ReportView, selfCheckView: SelfCheckView }

/**
 * What a page's name says: the paper, the inspection, the kind of lift and whether it is only read.
 * A firm's self-check report (ZJ) belongs to the periodic record of the same lift, an installer's (ZJ…AZ) to the supervision record.
 * Only traction lifts have a page for an installer's.
 */
function pageNamed(name: string): { view: keyof typeof views; form: string } | undefined {
  const [, paper, inspection, lift = '', installer, detail] = /^lift(Record|Report)(DJ|JJ|ZJ)(Wu|Zd|ZW)?((?<!Z[dW])AZ)?(Detail)?$/.exec(name) ?? []
  if (!paper) return undefined
  if (inspection === 'ZJ') return { view: 'selfCheckView', form: (installer ? 'JJ' : 'DJ') + lift }
  return { view: paper === 'Report' ? 'reportView' : detail ? 'recordView' : 'record', form: inspection + lift }
}

/** The form at an address that the server names, where there is one. */
async function findForm(address: unknown): Promise<RecordForm | undefined> {
  const named = formWindow(address)
  return named && ((await findFormPage(named.page))?.props?.form as RecordForm | undefined)
}

const letterPages: Pages = Object.fromEntries(
  letters.flatMap((letter) => [
    [letter.page, { component: LetterPage, props: { letter, findForm } }],
    [`${letter.page}Detail`, { component: LetterView, props: { letter } }],
  ]),
)

/**
 * The form page at an address such as models/reportModel/140000/YYYJF/liftRecordDJ.
 * Letters have a folder of their own, re-inspections none: theirs serve every region and every kind of lift.
 */
export async function findFormPage(address: string, params: Params = {}): Promise<Page | undefined> {
  const [, region = '', folder, name = ''] = /^models\/reportModel\/(\d+)\/(?:(JYJL|YYYJF|YYWJF|ZDFT|ZWDT)\/)?(\w+)$/.exec(address) ?? []
  if (folder === 'JYJL') return letterPages[name]
  if (region && !folder) {
    return (await import('./reinspection/pages')).reinspectionPage(region, name, await findForm(params.recordUrl))
  }
  const page = pageNamed(name)
  if (!page || !(region in regions) || !(page.form in forms)) return undefined
  return { component: views[page.view], props: { form: await loadForm(region, page.form as FormName) } }
}
