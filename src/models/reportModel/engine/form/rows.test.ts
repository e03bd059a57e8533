import { expect, it } from 'vitest'
import { choices, seeds } from '@/common/atRandom'
import { loadForm } from '../../pages'
import { reinspectionForm } from '../../reinspection/reinspection'
import type { LandingField, Values } from './fields'
import { withItems, type RecordForm } from './form'
import { cellsOf, withCell } from './landings'
import { change } from './reactions'
import { placeOf } from './places'
import { isSame, reconcile } from './reconcile'
import { formItems } from './repeatedItems'
import { entriesIn, rowText } from './rows'
import { blankValues } from './stored'

const form = await loadForm('140000', 'DJ')
const table = form.byCode.get('F2') as LandingField
const range = (length: number, from = 0) => Array.from({ length }, (_, index) => from + index)

/** Lists in which people name the rows themselves: by row the places of its name and of two entries. */
const lists: [string, RecordForm, string[][]][] = [
  ['landing', form, range(table.columns).map((column) => [0, 1, 6].map((row) => placeOf(table, row * table.columns + column)))],
  ['instrument', form, range(4, 14).map((row) => [`YQSB${row}`, `YQSB${row}_1`, `YQSB${row}_2`])],
  ['item of a re-inspection', withItems(reinspectionForm('140000'), formItems([])), range(20, 1).map((row) => [`P${row}_3`, `P${row}_1`, `P${row}_2`])],
]

const at = (record: Values, place: string) => {
  const [code = '', cell] = place.split(' ')
  return (cell ? cellsOf(table, record[code]!)[Number(cell)] : record[code]) ?? ''
}

it.each(lists)('keeps each %s to itself, wherever two people have begun it', { timeout: 0 }, (_, form, rows) => {
  for (const seed of seeds(60)) {
    const { random, pick } = choices(seed)
    const enter = (record: Values, place: string, entry: string): Values => {
      const [code = '', cell] = place.split(' ')
      return { ...record, ...change(form, record, code, cell ? withCell(table, record[code]!, Number(cell), entry) : entry) }
    }
    const names = range(pick([3, rows.length]), 1).map(String)

    /** Notes something in a row, which begins in the first free place. */
    const work = (begun: Values, count: number) =>
      range(count).reduce((record) => {
        const name = pick(names)
        const row = rows.find(([place]) => at(record, place!) === name) ?? rows.find((places) => places.every((place) => !at(record, place)))
        const place = pick(row?.slice(1) ?? [])
        return row ? enter(at(record, row[0]!) ? record : enter(record, row[0]!, name), place, form.byCode.get(place)?.kind === 'mark' ? pick(['1', '3']) : String(Math.ceil(random() * 1e6))) : record
      }, begun)

    /** What a record says under each name. */
    const told = (record: Values) => new Map(rows.flatMap(([name, ...places]) => (at(record, name!) ? [[at(record, name!), places.map((place) => at(record, place))]] : [])))

    const begun = work(blankValues(form), pick([0, 2]))
    const [own, other] = [work(begun, pick([1, 4, 12])), work(begun, pick([1, 4, 12]))]
    const { values, contested } = reconcile(form, { values: own, known: [begun], contested: {} }, other)
    const [before, mine, theirs, both] = [begun, own, other, values].map(told)
    const counted = rows.filter(([name]) => at(values, name!)).length
    expect(counted, `seed ${seed}: a name stands twice`).toBe(both!.size)
    for (const [name, entries] of theirs!) {
      entries.forEach((entry, index) => entry !== before!.get(name)?.[index] && expect(both!.get(name)?.[index], `seed ${seed}: another's ${name}`).toBeOneOf([entry, !entry && mine!.get(name)?.[index]]))
    }
    for (const [name, entries] of mine!) {
      const waits = Object.entries(contested).filter(([place]) => rows.some((row) => row.includes(place) && at(values, row[0]!) === name)).map(([, entry]) => entry)
      // In a full list the whole row waits.
      const asAWhole = Object.values(contested).some((entry) => [name, ...entries].every((part) => entry.split('\n').includes(part)))
      if (!both!.has(name)) expect(asAWhole && counted === rows.length, `seed ${seed}: own ${name} is gone`).toBe(true)
      else entries.forEach((entry, index) => entry && entry !== before!.get(name)?.[index] && expect([both!.get(name)![index], ...waits], `seed ${seed}: own ${name}`).toContain(entry))
    }
    for (const [name, entries] of both!) {
      entries.forEach((entry, index) => entry && expect([mine, theirs].map((people) => people!.get(name)?.[index]), `seed ${seed}: nobody's ${name}`).toContain(entry))
    }
  }
})

it('knows a re-inspection again whose server has closed the gap between two items', () => {
  const [, form] = lists.at(-1)!
  const [own, stored] = [{ P1_3: '2.8', P1_1: '1', P3_3: '轿厢照明', P3_2: '已更换' }, { P1_3: '2.8', P1_1: '1', P2_3: '轿厢照明', P2_2: '已更换' }]
  expect([own, { ...own, P3_2: '' }].map((record) => isSame(form, record, stored))).toEqual([true, false])
})

const list = (rows: string[][]) => Object.fromEntries(rows.flatMap(([name, mark, remark], index) => [[`YQSB${14 + index}`, name!], [`YQSB${14 + index}_1`, mark!], [`YQSB${14 + index}_2`, remark!]]))

it('lets an instrument wait as a whole where a colleague has filled the list, and tells all of it', () => {
  const begun = blankValues(form)
  const other = { ...begun, ...list([['塞尺', '1', ''], ['秒表', '1', ''], ['温度计', '1', ''], ['照度计', '3', '']]) }
  const { values, contested } = reconcile(form, { values: { ...begun, ...list([['秒表', '1', '已校准'], ['卷尺', '1', '5米']]) }, known: [begun], contested: {} }, other)
  expect([values.YQSB15_2, contested]).toEqual(['已校准', { YQSB15: '卷尺\n1\n5米' }])
  expect(rowText(form, 'YQSB15', contested.YQSB15!)).toBe('卷尺，√，5米')
  expect(entriesIn(form, 'YQSB15', contested.YQSB15!)).toEqual([['YQSB15', '卷尺'], ['YQSB15_1', '1'], ['YQSB15_2', '5米']])
})

it('drops none of the instruments that wait where more of them do than the list has rows', () => {
  const filled = (names: string) => ({ ...blankValues(form), ...list([...names].map((name) => [name, '1', ''])) })
  const begun = filled('甲乙丙丁')
  const waiting = Object.fromEntries([...'子丑寅卯'].map((name, index) => [`YQSB${14 + index}`, `${name}\n1\n`]))
  const { contested } = reconcile(form, { values: { ...begun, YQSB15_2: '已校准' }, known: [begun], contested: waiting }, filled('东南西北'))
  expect(Object.entries(contested).map(([place, entry]) => rowText(form, place, entry))).toEqual(['子，√', '丑，√，乙，√，已校准', '寅，√', '卯，√'])
})
