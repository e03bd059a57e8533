/*
 * Plays out from seeded random choices how two people fill in and rename rows of the same record,
 * and checks what reconcile makes of it. Columns of the landing table, instruments and items of a
 * re-inspection go through the same tests, each row given as the places of a name and two entries.
 * Both people start from one begun record, and the colleague's reaches reconcile through answered,
 * as a server would tell it. inspectors supplies the moves for the tests about renaming, with
 * numbered notes that can be traced through the merge. The closing tests use small fixed lists
 * with their outcome written out.
 */
import { expect, it } from 'vitest'
import { choices, seeds } from '@/common/atRandom'
import { loadForm } from '../../pages'
import { reinspectionForm } from '../../reinspection/reinspection'
import { enter } from './entered'
import type { LandingField, Values } from './fields'
import { withItems, type RecordForm } from './form'
import { cellsOf, withCell } from './landings'
import { change } from './reactions'
import { inOtherLetters } from './otherLetters'
import { placeOf } from './places'
import { isSame, reconcile } from './reconcile'
import { formItems } from './repeatedItems'
import { entriesIn, rowText, withoutGaps } from './rows'
import { blankValues, loadedValues } from './stored'

const form = await loadForm('140000', 'DJ')
const table = form.byCode.get('F2') as LandingField
const range = (length: number, from = 0) => Array.from({ length }, (_, index) => from + index)

/** Lists in which people name the rows themselves: by row the places of its name and of two entries. */
const lists: [string, RecordForm, string[][]][] = [
  ['landing', form, range(table.columns).map((column) => [0, 1, 6].map((row) => placeOf(table, row * table.columns + column)))],
  ['instrument', form, range(4, 14).map((row) => [`YQSB${row}`, `YQSB${row}_1`, `YQSB${row}_2`])],
  ['item of a re-inspection', withItems(reinspectionForm('140000'), formItems([])), range(20, 1).map((row) => [`P${row}_3`, `P${row}_1`, `P${row}_2`])],
]

/**
 * Reads a place, which is a code or a code and a cell with a space between. Numbers are brought to
 * one spelling, since answered may write them otherwise: "05" and "5.0" both read "5". An empty
 * entry, "0" and words are no number other than zero, so they come back as they stand.
 */
const at = (record: Values, place: string) => {
  const [code = '', cell] = place.split(' ')
  const entry = ((cell ? cellsOf(table, record[code]!)[Number(cell)] : record[code]) ?? '').trim()
  return Number(entry) ? String(Number(entry)) : entry
}

/** The record as its server tells it, in other letters. */
const answered = (form: RecordForm, record: Values, seed: number) => ({ ...record, ...loadedValues(form, inOtherLetters(form, record, choices(seed))) })

it.each(lists)('keeps each %s to itself, wherever two people have begun it', { timeout: 0 }, (_, form, rows) => {
  for (const seed of seeds(60)) {
    const { random, pick } = choices(seed)
    // Hides the imported enter within this test and goes through change instead. The cells of the
    // landing table share one value under its code, so a cell is first written into the whole
    // list.
    const enter = (record: Values, place: string, entry: string): Values => {
      const [code = '', cell] = place.split(' ')
      return { ...record, ...change(form, record, code, cell ? withCell(table, record[code]!, Number(cell), entry) : entry) }
    }
    // With three names the two people often mean the same row; with as many names as rows the list
    // can fill up.
    const names = range(pick([3, rows.length]), 1).map(String)

    /** Notes something in a row, which begins in the first free place. */
    const work = (begun: Values, count: number) =>
      range(count).reduce((record) => {
        const name = pick(names)
        // The row that already has this name comes first, so one person doesn't name two rows
        // alike. Otherwise it is the first one with all three places empty, and in a full list the
        // record stays as it is.
        const row = rows.find(([place]) => at(record, place!) === name) ?? rows.find((places) => places.every((place) => !at(record, place)))
        const place = pick(row?.slice(1) ?? [])
        return row ? enter(at(record, row[0]!) ? record : enter(record, row[0]!, name), place, form.byCode.get(place)?.kind === 'mark' ? pick(['1', '3']) : String(Math.ceil(random() * 1e6))) : record
      }, begun)

    /** What a record says under each name. */
    const told = (record: Values) => new Map(rows.flatMap(([name, ...places]) => (at(record, name!) ? [[at(record, name!), places.map((place) => at(record, place))]] : [])))

    const begun = work(blankValues(form), pick([0, 2]))
    // Twelve entries are enough to fill the short list of instruments, which is what makes whole
    // rows wait.
    const [own, other] = [work(begun, pick([1, 4, 12])), work(begun, pick([1, 4, 12]))]
    const { values, contested } = reconcile(form, { values: own, known: [begun], contested: {} }, answered(form, other, seed))
    const [before, mine, theirs, both] = [begun, own, other, values].map(told)
    const counted = rows.filter(([name]) => at(values, name!)).length
    // A map holds one entry for each name, so two rows of the same name make it smaller than the
    // count of named rows.
    expect(counted, `seed ${seed}: a name stands twice`).toBe(both!.size)
    for (const [name, entries] of theirs!) {
      // What the colleague has changed must stand. Only where his place is empty may the person's
      // own entry show there, as in a row that both have begun and in which he left the remark
      // blank.
      entries.forEach((entry, index) => entry !== before!.get(name)?.[index] && expect(both!.get(name)?.[index], `seed ${seed}: another's ${name}`).toBeOneOf([entry, !entry && mine!.get(name)?.[index]]))
    }
    for (const [name, entries] of mine!) {
      // An entry waits at a place of the merged record, so its row is looked up by the name that
      // stands there now, not by the row in which the person wrote it.
      const waits = Object.entries(contested).filter(([place]) => rows.some((row) => row.includes(place) && at(values, row[0]!) === name)).map(([, entry]) => entry)
      // In a full list the whole row waits.
      const asAWhole = Object.values(contested).some((entry) => [name, ...entries].every((part) => entry.split('\n').includes(part)))
      // An own row may be absent only if the list has no room left and its name and both entries
      // wait together in one contested entry.
      if (!both!.has(name)) expect(asAWhole && counted === rows.length, `seed ${seed}: own ${name} is gone`).toBe(true)
      else entries.forEach((entry, index) => entry && entry !== before!.get(name)?.[index] && expect([both!.get(name)![index], ...waits], `seed ${seed}: own ${name}`).toContain(entry))
    }
    for (const [name, entries] of both!) {
      // The merge may not invent anything, nor carry an entry over to another name: what stands
      // under a name was there in one of the two records.
      entries.forEach((entry, index) => entry && expect([mine, theirs].map((people) => people!.get(name)?.[index]), `seed ${seed}: nobody's ${name}`).toContain(entry))
    }
  }
})

/** An entry in a row: at its name, or at one of the two places beside that. */
type Step = [row: number, nth: number, entry: string]

/** People who note what nobody else does, and correct what the rows are called. */
function inspectors(form: RecordForm, rows: string[][], { random, pick }: ReturnType<typeof choices>) {
  const all = range(rows.length)
  const told = (record: Values, row: number) => rows[row]!.map((place) => at(record, place)) as [name: string, ...entries: string[]]
  const isEmpty = (record: Values, row: number) => !told(record, row).join('')
  const named = (record: Values) => all.filter((row) => told(record, row)[0])
  const take = (record: Values, steps: Step[]) => steps.reduce((now, [row, nth, entry]) => enter(form, now, rows[row]![nth]!, entry), record)
  const notes: string[] = []

  function next(record: Values, begun: Values): Step[] {
    const nameOf = (row: number) => told(record, row)[0]
    // Names from the begun record stay taken even when their rows have been renamed or cleared
    // since. A new name thus doesn't look like the return of an old one.
    const names = [...named(record).map(nameOf), ...named(begun).map((row) => told(begun, row)[0])]
    const name = pick(range(9, 1).map(String).filter((name) => !names.includes(name))) ?? String(names.length + 9)
    // A row that was filled at first and has been cleared isn't free, so new work doesn't land
    // where something was taken away.
    const free = all.find((row) => isEmpty(record, row) && isEmpty(begun, row))
    const [row = 0, other = 0, nth] = [pick(named(record)), pick(named(record)), pick([1, 2])]
    // A finding at a mark is a plain result; elsewhere it is a note with its own number. push
    // returns the new length, so the first call stores "#1" in notes and also enters "#1".
    const find = (row: number): Step => [row, nth, form.byCode.get(rows[row]![nth]!)?.kind === 'mark' ? pick(['1', '3']) : `#${notes.push(`#${notes.length + 1}`)}`]
    // The name goes in before the finding, because a new name at a re-inspected item opens its
    // result anew.
    if (!named(record).length || random() < 0.3) return free === undefined ? [] : [[free, 0, name], find(free)]
    // The moves are functions so that only the chosen one runs: find adds to notes, and a note
    // from a move that wasn't made would have been entered nowhere. The last two are the hard ones
    // for matching rows by name. One swaps two names; the other raises all of them by one, so that
    // rows 1, 2, 3 become 2, 3, 4 and most new names are old names of a neighbour.
    return pick<() => Step[]>([
      () => [find(row)],
      () => [[row, nth, '']],
      () => [[row, 2, ''], [row, 1, ''], [row, 0, '']],
      () => [[row, 0, name]],
      () => [[row, 0, nameOf(other)], [other, 0, nameOf(row)]],
      () => named(record).map((row) => [row, 0, String(Number(nameOf(row)) + 1)]),
    ])()
  }

  // Returns the steps along with the record, so that they can be replayed on another person's
  // record. One move may add several steps, or none where no row is free.
  function work(begun: Values, length: number) {
    const steps: Step[] = []
    let record = begun
    for (const _ of range(length)) {
      const more = next(record, begun)
      steps.push(...more)
      record = take(record, more)
    }
    return { record, steps }
  }

  // Sorted and without row numbers, so two records look alike here when they hold the same rows in
  // different places.
  const show = (record: Values) => named(record).map((row) => told(record, row).map((entry) => entry || '-').join(' ')).sort().join(', ')
  /** Something else has changed in any case. */
  const withNews = (record: Values, news = 'TKJ') => enter(form, record, form.byCode.has('XH') ? 'XH' : 'SBPZ', news)
  return { all, told, isEmpty, named, take, notes, work, show, withNews }
}

it.each(lists)('keeps what was found at each %s there, whoever corrects its name', { timeout: 0 }, (kind, form, rows) => {
  for (const seed of seeds(60)) {
    const chosen = choices(seed)
    const { pick } = chosen
    const { all, told, isEmpty, named, take, notes, work, show, withNews } = inspectors(form, rows, chosen)
    const begun = withoutGaps(form, work(blankValues(form), pick([1, 3, 5])).record)
    const [{ record: own, steps }, other] = [work(begun, pick([1, 2, 4])), work(begun, pick([0, 1, 2, 4]))]
    const theirs = withNews(other.record)
    const nameOf = (record: Values, row: number) => told(record, row)[0]
    const isItem = kind.startsWith('item')
    // An item that gets another one's name is that one.
    if (isItem && named(theirs).some((row) => named(begun).some((one) => one !== row && nameOf(begun, one) === nameOf(theirs, row)))) continue

    // A server closes the gap that an item leaves. Where others have also named one, nobody could tell the two apart.
    const stored = named(theirs).every((row) => nameOf(theirs, row) === nameOf(begun, row)) ? withoutGaps(form, theirs) : theirs
    // Closing a gap moves later rows up, so a row number no longer means the same in the begun and
    // the stored record. The checks below that go by row number have to allow for it.
    const hasMoved = named(stored).some((row) => nameOf(stored, row) !== nameOf(theirs, row))
    const { values, contested } = reconcile(form, { values: own, known: [begun], contested: {} }, answered(form, stored, seed))
    const story = `seed ${seed}: ${[begun, own, theirs, values].map(show).join(' | ')} | ${JSON.stringify(contested)}`
    const isTwice = (record: Values) => new Set(named(record).map((row) => nameOf(record, row))).size < named(record).length
    // A name may stand twice if one of the two has named rows so himself, or if a name is still
    // waiting to be decided.
    if (![own, theirs].some(isTwice) && !rows.some(([name]) => name! in contested)) expect(isTwice(values), `a name stands twice, ${story}`).toBe(false)

    for (const note of notes) {
      const [before, mine, his, now] = [begun, own, theirs, values].map((record) => all.filter((row) => told(record, row).includes(note))) as [number[], number[], number[], number[]]
      // The row in which the person has the note, else the colleague's. A note that was
      // overwritten or cleared in both records has no row, and nothing is expected of it.
      const [row] = [...mine, ...his]
      if (row === undefined) continue
      expect(now.length, `${note} stands twice, ${story}`).toBeLessThan(2)
      // The note was there at first and at least one of the two has removed it, so the merge
      // shouldn't bring it back.
      const isTaken = before.length && !(mine.length && his.length)
      // Who names a row that a colleague has taken away brings it back, and nothing has changed in one that waits as a whole.
      if (isTaken) expect(!hasMoved && !Object.values(contested).join('').includes('\n') && now.length && (!isEmpty(theirs, row) || nameOf(own, row) === nameOf(begun, row)), `${note} is back, ${story}`).toBeFalsy()
      else expect(now.length || Object.values(contested).some((entry) => entry.split('\n').includes(note)), `${note} is lost, ${story}`).toBeTruthy()
      // The names under which the note may stand: what either calls its row. In a row that was
      // empty at first, both may have begun different things, so there only the name given by
      // whoever wrote the note counts.
      const names = [own, theirs].flatMap((record, index) => (before.length || !isEmpty(begun, row) || [mine, his][index]!.length ? [nameOf(record, row)] : [])).filter(Boolean)
      for (const place of now) expect(names, `${note} stands where nobody has found it, ${story}`).toContain(nameOf(values, place))
    }

    // Where they have not touched the same, it is as if one of them had entered all of it.
    const known = all.filter((row) => !isEmpty(begun, row))
    const isTouched = (record: Values, row: number, nth: number) => told(record, row)[nth] !== told(begun, row)[nth]
    // An item that was called otherwise for a while is judged anew, too.
    const wasRenamed = isItem && steps.some(([row, nth]) => !nth && !isTouched(own, row, 0))
    // Two people clash at a row when both have touched it and either one has emptied it, or both
    // changed the same place, or it is an item that was renamed. There the outcome isn't that of
    // one person's work, and the comparison below is left out.
    const clash = hasMoved || wasRenamed || known.some((row) => {
      const [first, second] = [own, theirs].map((record) => [0, 1, 2].filter((nth) => isTouched(record, row, nth))) as [number[], number[]]
      // Another item is judged anew.
      const isRenamed = isItem && [...steps, ...other.steps].some(([at, nth]) => at === row && !nth)
      return first.length && second.length && (isRenamed || isEmpty(own, row) || isEmpty(theirs, row) || first.some((nth) => second.includes(nth)))
    })
    const free = all.filter((row) => isEmpty(begun, row) && isEmpty(theirs, row))
    // Rows known from the start keep their place, and those the person has begun move to the next
    // ones that the colleague left free. If both have begun row 1 and row 2 is free, the person's
    // row 1 goes to 2. With no free row left the home is undefined.
    const homes = new Map([...known.map((row) => [row, row] as const), ...all.filter((row) => isEmpty(begun, row) && !isEmpty(own, row)).map((row) => [row, free.shift()] as const)])
    // Replays the person's steps on the colleague's record. Steps at a place that ended as it
    // began are dropped, since they would overwrite what the colleague has entered there. A
    // renamed item needs all of its steps, because its new name has its results judged again.
    const alone = take(theirs, steps.flatMap(([row, nth, entry]) => (homes.get(row) !== undefined && (isTouched(own, row, nth) || (isItem && isTouched(own, row, 0))) ? [[homes.get(row)!, nth, entry]] : [])))
    if (!clash && ![...homes.values()].includes(undefined) && !isTwice(alone)) expect(show(values), story).toBe(show(alone))
  }
})

it.each(lists)('loses nothing that was found at any %s, though two people go on and answers get lost', { timeout: 0 }, (_, form, rows) => {
  for (const seed of seeds(20)) {
    const chosen = choices(seed)
    const { pick } = chosen
    const { notes, work, show, withNews } = inspectors(form, rows, chosen)
    // A row that waits as a whole is one entry with line breaks in it, so entries are split before
    // looking for the note.
    const has = (record: Values, waiting: Values, note: string) => [...rows.flat().map((place) => at(record, place)), ...Object.values(waiting).flatMap((entry) => entry.split(/\s/))].includes(note)
    let server = blankValues(form)
    let page = { values: server, known: [server], contested: {} as Values }
    for (const round of range(5)) {
      // The person sends a record and then makes one more move, so his page is already ahead of
      // what the server may have received.
      const sent = work(page.values, pick([0, 1, 2])).record
      const own = work(sent, 1).record
      // Who enters something has decided what waits there.
      const waiting = Object.fromEntries(Object.entries(page.contested).filter(([place]) => at(own, place) === at(page.values, place)))
      // Sometimes the sent record joins the known ones, as it does when no answer came. The
      // colleague then goes on from either of them, just as the server may hold either.
      const known = pick([page.known, [...page.known, sent]])
      server = answered(form, withNews(work(pick(known), pick([1, 2])).record, String(round)), seed + round)
      const { values, contested } = reconcile(form, { values: own, known, contested: waiting }, server)
      const story = `seed ${seed}: ${[...known, own, server, values].map(show).join(' | ')} | ${JSON.stringify([waiting, contested])}`
      for (const note of notes) {
        const [mine, theirs] = [has(own, waiting, note), has(server, {}, note)]
        // A note from a known record that one of the two no longer has was removed on purpose, so
        // its loss is right.
        const isTaken = !(mine && theirs) && known.some((record) => has(record, {}, note))
        if ((mine || theirs) && !isTaken) expect(has(values, contested, note), `${note} is lost, ${story}`).toBe(true)
      }
      // The merged record and what still waits go into the next round, so a loss can also show
      // after several merges. From here on the person knows only the server's latest record.
      page = { values, known: [server], contested }
    }
  }
})

it('knows a re-inspection again whose server has closed the gap between two items', () => {
  const [, form] = lists.at(-1)!
  const [own, stored] = [{ P1_3: '2.8', P1_1: '1', P3_3: '轿厢照明', P3_2: '已更换' }, { P1_3: '2.8', P1_1: '1', P2_3: '轿厢照明', P2_2: '已更换' }]
  // With the empty P2 closed, the item at P3 falls on the stored P2 and both say the same. Without
  // its remark the second record must differ, or a missing entry would pass as held by the server.
  expect([own, { ...own, P3_2: '' }].map((record) => isSame(form, record, stored))).toEqual([true, false])
})

const list = (rows: string[][]) => Object.fromEntries(rows.flatMap(([name, mark, remark], index) => [[`YQSB${14 + index}`, name!], [`YQSB${14 + index}_1`, mark!], [`YQSB${14 + index}_2`, remark!]]))

it('lets an instrument wait as a whole where a colleague has filled the list, and tells all of it', () => {
  const begun = blankValues(form)
  // Fills YQSB14 to YQSB17, so there is no row for another instrument.
  const other = { ...begun, ...list([['塞尺', '1', ''], ['秒表', '1', ''], ['温度计', '1', ''], ['照度计', '3', '']]) }
  const { values, contested } = reconcile(form, { values: { ...begun, ...list([['秒表', '1', '已校准'], ['卷尺', '1', '5米']]) }, known: [begun], contested: {} }, other)
  // 秒表 is in the person's first row but the colleague's second, so its remark goes to YQSB15_2 by
  // name. 卷尺 finds no room and waits as one entry, with name, mark and remark on lines of their
  // own, under YQSB15, where the person had written it.
  expect([values.YQSB15_2, contested]).toEqual(['已校准', { YQSB15: '卷尺\n1\n5米' }])
  expect(rowText(form, 'YQSB15', contested.YQSB15!)).toBe('卷尺，√，5米')
  expect(entriesIn(form, 'YQSB15', contested.YQSB15!)).toEqual([['YQSB15', '卷尺'], ['YQSB15_1', '1'], ['YQSB15_2', '5米']])
})

it('drops none of the instruments that wait where more of them do than the list has rows', () => {
  const filled = (names: string) => ({ ...blankValues(form), ...list([...names].map((name) => [name, '1', ''])) })
  const begun = blankValues(form)
  // All four places already have something waiting, so 乙, which the person wrote at YQSB15, has no
  // place to itself.
  const waiting = Object.fromEntries([...'子丑寅卯'].map((name, index) => [`YQSB${14 + index}`, `${name}\n1\n`]))
  const { contested } = reconcile(form, { values: { ...begun, YQSB15: '乙', YQSB15_1: '1', YQSB15_2: '已校准' }, known: [begun], contested: waiting }, filled('东南西北'))
  // 乙 therefore joins 丑 at YQSB15, and the text names both in turn. Empty remarks are left out of
  // it, so 子 with mark 1 reads "子，√".
  expect(Object.entries(contested).map(([place, entry]) => rowText(form, place, entry))).toEqual(['子，√', '丑，√，乙，√，已校准', '寅，√', '卯，√'])
})
