/*
 * Checks what a page shows once showEntries has merged a draft in an earlier shape into its
 * record. The first test keeps the draft's origin; the others drop it, so that the path through
 * withoutOrigin has to work out what the entries began from. Both build their records on `lift`.
 */
import { expect, it, vi } from 'vitest'
import { loadForm } from '../../pages'
import type { LandingField, Values } from '../form/fields'
import { withCell } from '../form/landings'
import { change } from '../form/reactions'
import { blankValues } from '../form/stored'
import draft from './earlierDraft.json'
import { hasArrived, showEntries } from './putAside'
import type { RecordState } from './recordState'

vi.mock('@/common/session', () => ({ session: () => '7' }))
vi.mock('@/host/dialogs', () => ({ toast: vi.fn() }))

const form = await loadForm('360000', 'DJZW')
const table = form.byCode.get('F2') as LandingField
/**
 * Runs each entry through change on the record that the previous ones left, so their consequences
 * add up.
 */
const enter = (record: Values, entries: Values) => Object.entries(entries).reduce((now, [code, value]) => ({ ...now, ...change(form, now, code, value) }), record)

/** A page that shows a record, or a new one. */
const open = (record: Values, code = 'R1') => ({ form, code, loading: 'done', values: { ...record }, known: [record], contested: {}, curve: [] }) as unknown as RecordState
const { origin: _, ...entries } = draft
const lift = enter({ ...blankValues(form), SBDM: '3120', CZMS1: '3' }, { P1_4: '1', F2: withCell(table, blankValues(form).F2!, 1, '1') })

it('reads a draft of the last version beside a table that a colleague has corrected since', () => {
  const more = enter(lift, { CZMS1: '5' })
  const corrected = enter(more, { F2: withCell(table, more.F2!, 5 * table.columns + 4, '×') })
  const page = open(corrected)
  showEntries(page, draft)
  expect(page).toMatchObject({ values: { ...corrected, XH: 'TWJ2' }, contested: {} })
  expect([open(corrected), open(page.values)].map((state) => hasArrived(state, draft))).toEqual([false, true])
})

// In the third case only XH and P1_4 count as changed, so the record's SBDM 3121 stays. In the
// last the record's 2 is a ×, so the draft is taken to have begun from an empty entry: 2 stays and
// 1 is contested.
it.each<[string, object, Values, string, Values, Values]>([
  ['a new one', {}, { XH: 'TKJ', SYDWMC: '东方商场' }, '', { XH: 'TWJ2', SYDWMC: '东方商场' }, {}],
  ['one with an entry like the preset', { entered: 'REMARK', REMARK: '' }, { REMARK: '无' }, 'R1', { REMARK: '' }, {}],
  ['one of a record', { entered: 'XH,P1_4' }, { XH: 'TKJ', SBDM: '3121' }, 'R1', { XH: 'TWJ2', SBDM: '3121' }, {}],
  ['one that lifts a ×', { entered: 'P1_4', P1_4: '1' }, { P1_4: '2' }, 'R1', { P1_4: '2' }, { P1_4: '1' }],
])('reads a draft that tells nothing of what it began from: %s', (_, more, record, code, values, contested) => {
  const page = open({ ...lift, ...record }, code)
  showEntries(page, { ...entries, ...more })
  expect(page).toMatchObject({ values, contested })
  // An empty expected object matches any object in toMatchObject, so the keys are compared as
  // well.
  expect(Object.keys(page.contested)).toEqual(Object.keys(contested))
})
