import { expect, it, vi } from 'vitest'
import { choices, seeds } from '@/common/atRandom'
import { formNames, loadForm, regions } from '../../pages'
import { contradictions } from '../form/contradictions'
import { failuresOf } from '../form/failedItems'
import { readerOf, type MarkField, type TextField, type Values } from '../form/fields'
import type { RecordForm } from '../form/form'
import { change } from '../form/reactions'
import { blankValues } from '../form/stored'
import { lineResults, linesOf, reportedItem } from './cells'

vi.mock('@/common/session', () => ({ session: () => '' }))

it.each<[string, string[], boolean, string[]]>([
  ['1', ['1', '4', '3'], false, ['1', '4', '3']], ['2', ['1', '2'], false, ['1', '2']], ['3', ['3', '3'], false, ['3', '3']], ['', ['1', ''], false, ['1', '']],
  // Judged as a whole, over what was found at its lines.
  ['2', ['1', '', '1'], false, ['2', '2', '2']], ['3', ['1', '4'], false, ['3', '3']], ['1', ['2', '3'], false, ['2', '1']], ['1', [''], false, ['']],
  // A distance too wide, and one that conforms by its condition.
  ['2', ['1'], false, ['2']], ['1', ['2'], true, ['1']],
  ['1', ['2'], false, ['2']], ['1', ['5'], false, ['5']],
])('under the conclusion "%s" the lines with %o (without a control: %s) say %o', (conclusion, found, derived, said) =>
  expect(lineResults(conclusion, found, derived)).toEqual(said),
)

/** A lift that passes, until an inspector has judged and measured this and that. */
function inspected(form: RecordForm, pick: ReturnType<typeof choices>['pick']): Values {
  const marks = form.items.flatMap(({ fields }) => fields).filter((field) => field.kind === 'mark').filter((field) => !field.hidden && !field.pair)
  const measured = form.fields.filter((field) => field.kind === 'text').filter((field) => field.judges)
  const record: Values = { ...blankValues(form), SBPZ: pick(['1', '2']) }
  const enter = (code: string, value: string) => Object.assign(record, change(form, record, code, value))
  for (const { code, above } of marks) if (above) enter(code, '1')
  for (const { code, siteOf } of marks) if (siteOf) enter(code, '3')
  for (let entry = 0; entry < 12; entry++) {
    const field = pick<MarkField | TextField>(entry % 4 || !measured.length ? marks : measured)
    enter(field.code, pick(field.kind === 'mark' ? [...field.offers].filter((code) => code !== '5') : ['0.1', '0.3', '5', '8', '/']))
  }
  return record
}

/** How the words of a line can contradict those of its item. */
function contradicts(conclusion: string, lines: string[]): boolean {
  if (['不合格', '×'].includes(conclusion)) return !lines.some((said) => ['不符合', '×'].includes(said))
  if (['合格', '√', 'Δ'].includes(conclusion)) return lines.some((said) => ['不符合', '×'].includes(said))
  return conclusion !== '' && lines.some((said) => !['无此项', '—', '/', ''].includes(said))
}

it.each(Object.keys(regions))('no paper of region %s contradicts itself, but for what its inspector was asked about', { timeout: 0 }, async (region) => {
  const forms = await Promise.all(formNames.map((name) => loadForm(region, name)))
  for (const seed of seeds(3)) {
    const { pick } = choices(seed)
    for (const form of forms) {
      const record = readerOf(inspected(form, pick))
      // A report names the variety in words.
      const variety = form.byCode.get('SBPZ')
      const read = (code: string) => (code === 'SBPZ' && variety?.kind === 'options' ? variety.options[Number(record(code)) - 1]!.text : record(code))
      const asked = contradictions(form, record).items
      for (const item of form.items) {
        const where = `seed ${seed}: ${form.title} ${item.number} ${item.fields.map(({ code }) => `${code}=${record(code)}`)}`
        const { own, lines } = reportedItem(form, item, read, form.views.report)
        if (asked.includes(item.number)) continue
        expect(failuresOf(item, record).length > 0, where).toBe(own === '不合格')
        expect(contradicts(own, lines.map(({ said }) => said)), where).toBe(false)
        const [only, ...others] = linesOf(item)
        if (!others.length && !item.fields.some((field) => field.kind === 'mark' && field.pair)) {
          const marks = lineResults(record(item.code), [record(only!.result.code)], only!.result.hidden)
          expect(marks[0] === '2', where).toBe(record(item.code) === '2')
        }
      }
    }
  }
})
