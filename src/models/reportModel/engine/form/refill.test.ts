/*
 * Checks refilled with seeded random records: a page that has learned some things of the lift, a
 * person's own changes to it, and a second page that has learned others. learn builds both pages
 * and change makes the person's entries, so what follows from a tap is in them too. The expected
 * record is then worked out field by field, without using refilled's own notion of what belongs
 * together.
 */
import { expect, it, vi } from 'vitest'
import { choices, seeds } from '@/common/atRandom'
import { formNames, loadForm } from '../../pages'
import { readerOf, type Field, type Values } from './fields'
import type { RecordForm } from './form'
import { withCell } from './landings'
import { change } from './reactions'
import { refilled } from './refill'
import { blankValues } from './stored'

vi.mock('@/common/session', () => ({ session: () => '7' }))

/** What is filled in together: an item, an instrument, else a field. */
const wholeOf = ({ items }: RecordForm, field: Field) =>
  items.find(({ fields }) => (fields as Field[]).includes(field))?.number ?? /^YQSB\d+/.exec(field.code)?.[0] ?? field.code

/** A new page: of some items, and of the lift, it has learned something. */
function learn(form: RecordForm, { random, pick }: ReturnType<typeof choices>): Values {
  const page = blankValues(form)
  const told = form.items.filter(({ fields }) => random() < 0.5 && fields.every(({ code }) => !page[code])).flatMap(({ fields }) => fields)
  for (const { code, kind } of told) page[code] = kind === 'text' ? String(random()) : random() < 0.9 ? '1' : '2'
  // A lone space is among the picks because refilled takes blanks for no entry, so the later page
  // may still fill such a field.
  for (const { code, kind } of form.fields) if (kind === 'text' && !/^[PXZ]|^YQSB/.test(code) && !page[code] && random() < 0.5) page[code] = pick([' ', String(random())])
  for (const field of form.fields) if (field.kind === 'landings' && random() < 0.5) page[field.code] = withCell(field, page[field.code]!, field.columns + 1, '5')
  return told.length ? { ...page, ...form.conclusion(form, readerOf(page)) } : page
}

it.each(formNames)('brings a new record (%s) back as it stood, and fills in only what is empty, items as a whole', { timeout: 0 }, async (name) => {
  const forms = await Promise.all(['140000', '320000', '360000'].map((region) => loadForm(region, name)))
  for (const seed of seeds(50)) {
    const chosen = choices(seed)
    const { random, pick } = chosen
    const form = pick(forms)
    const enterable = form.fields.filter((field) => field.kind === 'text' || field.code === 'JYJL' || (field.kind === 'mark' && !field.hidden && !field.pair))
    const begun = learn(form, chosen)
    let own = begun
    for (let count = Math.floor(random() * 8); count; count--) {
      const field = pick(enterable)
      own = { ...own, ...change(form, own, field.code, pick(field.kind === 'text' ? ['', '8'] : ['1', '2'])) }
    }
    const page = learn(form, chosen)
    const { values } = refilled(form, { values: own, known: [begun], contested: {} }, page)

    // What stood at first counts as well as what stands now: a field that was filled and then
    // cleared keeps its whole item closed to the page.
    const entered = new Set(form.fields.filter(({ code }) => /[^\s,]/.test(own[code]! + begun[code]!)).map((field) => wholeOf(form, field)))
    const [before, after] = [own, values].map((record) => form.conclusion(form, readerOf(record))) as [Values, Values]
    for (const field of form.fields) {
      const { code } = field
      const stood = (entered.has(wholeOf(form, field)) ? own : page)[code]
      // What had followed from the results follows from all of them.
      expect(values[code], `seed ${seed}: ${code}`).toBe(code in after && own[code] === before[code] ? after[code] : stood)
    }
  }
})
