/*
 * Checks how the dumbwaiter forms judge entries and what they take over from elsewhere. One entry
 * passed to change yields the values that follow from it, up through the groups of items to the
 * conclusion JYJL, and these are laid over the values so far. The prefill tests send a told value
 * through a named source of the form and compare what arrives.
 */
import { describe, expect, it } from 'vitest'
import type { Values } from '../engine/form/fields'
import { withCell } from '../engine/form/landings'
import { prefillValues, type SourceName } from '../engine/form/prefill'
import { change } from '../engine/form/reactions'
import { sectionOf } from '../engine/form/sections'
import { accepted, blankValues } from '../engine/form/stored'
import { loadForm, regions } from '../pages'
import { liftRecordDJZW as periodic } from './periodicDumbwaiter'
import { liftRecordJJZW as supervision } from './supervisionDumbwaiter'

describe.each(Object.keys(regions))('a dumbwaiter in region %s', (region) => {
  // One of these is enough to turn the conclusion to 2, unlike the door gaps below, where a failed
  // item is counted in CNUM and the conclusion stays 1.
  it.each(['P3_5_1', 'P4_3_1', 'P7_5_1'])('fails with %s, whatever else passed', async (code) => {
    for (const name of ['DJZW', 'JJZW'] as const) expect(change(await loadForm(region, name), { P1_4: '1' }, code, '2').JYJL).toBe('2')
  })
})

// A largest gap of 10 still passes and 10.5 fails. An entry that cannot be read as a number leaves
// the item open, even though the largest readable one, 9, is still written down. A cross fails the
// item by itself, whatever the numbers say.
it.each<[string, [number, string][], Values]>([
  ['10 mm', [[10, '9'], [25, '10']], { P6_2_1: '1', P6_2_1_1: '10', P6_2: '1', JYJL: '1' }],
  ['10.5 mm', [[39, '10.5'], [10, '3']], { P6_2_1: '2', P6_2_1_1: '10.5', P6_2: '2', CNUM: '1', JYJL: '1' }],
  ['a gap that is cleared', [[10, '12'], [10, '']], { P6_2_1: '1', P6_2_1_1: '' }],
  ['one that is no number', [[10, '12..5'], [11, '-'], [12, '9']], { P6_2_1: '', P6_2_1_1: '9', P6_2: '' }],
  ['one behind the sign for none', [[10, '-12']], { P6_2_1: '', P6_2_1_1: '' }],
  ['a cross beside it', [[10, '11'], [40, '×']], { P6_2_1: '2', P6_2_1_1: '11', JYJL: '1' }],
])('judges the door gaps by the largest: %s', (_, cells, expected) => {
  const [table] = sectionOf(periodic, 'landings')!.fields
  // Writes one cell into the text of the whole table and merges what follows, so that the next
  // entry is judged together with those before it.
  const fill = (now: Values, [cell, entry]: [number, string]) => ({ ...now, ...change(periodic, now, 'F2', withCell(table, now.F2 ?? '', cell, entry)) })
  // The item starts as 4, a result that no case expects, so a form that did not judge at all would
  // be noticed.
  expect(cells.reduce(fill, { P6_2_1: '4', P6_2: '1' })).toMatchObject(expected)
})

// A result climbs level by level: P1_1_4_1_9 at 2 sets P1_1_4, then P1_1, then JYJL to 2. A 3 does
// not stand in the way of conclusion 1, while an emptied result leaves its group and the
// conclusion open.
it.each<[string, string, Values]>([
  ['P2_1_1', '2', { P2_1: '2', JYJL: '2' }],
  ['P1_1_4_1_9', '2', { P1_1_4: '2', P1_1: '2', JYJL: '2' }],
  ['P2_2_1', '3', { P2_2: '3', JYJL: '1' }],
  ['P2_2_1', '', { P2_2: '', JYJL: '' }],
])('concludes a supervision in which %s is "%s"', (code, result, expected) => expect(change(supervision, { P2_2_1: '1', P2_2: '1' }, code, result)).toMatchObject(expected))

// A result of 4 is kept only where the field takes it: P3_9_2 does, P2_3_2 turns it into an empty
// text.
it('takes from the papers what confirms the safety rope', () =>
  expect(['P3_9_2', 'P2_3_2'].map((code) => accepted(periodic.byCode.get(code)!, '4', () => ''))).toEqual(['4', '']))

// The same code can mean different things by region: 1 becomes 2 in 140000 but stays 1 in 510000.
// A code without a counterpart gives undefined, so the field is not filled. Both register sources
// have to translate alike.
it.each([['140000', '1', '2'], ['140000', '6', '1'], ['140000', '3', undefined], ['510400', '1', '2'], ['510000', '1', '1'], ['513400', '2', '2']])(
  'reads in region %s the control %s of the register as %s',
  async (region, told, control) => {
    const form = await loadForm(region, 'DJZW')
    for (const name of ['register', 'storedRegister'] satisfies SourceName[]) expect(prefillValues(form, form.prefill.sources[name]!, { KZFS: told }).KZFS).toBe(control)
  },
)

it('takes over what a firm tells, and nothing of the inspection', () => {
  // The mark YQSB1_1 replaces its preset, but the empty YQSB2_1 and REMARK must not wipe what a
  // blank record holds. The date, the category, the instrument's remark and XGZZGG are told and
  // still not taken.
  const told = { JYRQ: '2026-01-02', SBLB: '曳引与强制驱动电梯', YQSB1_1: '3', YQSB13_2: '测速仪', YQSB2_1: '', JCTJ1: '1', P3_9_2: '4', REMARK: '', XGZZGG: 'φ8' }
  const taken = { ...blankValues(periodic), ...prefillValues(periodic, periodic.prefill.sources.selfCheck!, told) }
  expect(taken).toMatchObject({ JYRQ: '', SBLB: '其它类型电梯', YQSB1_1: '3', YQSB13_2: '', YQSB2_1: '1', JCTJ1: '1', JCTJ2: '0', P3_9_2: '4', XGZZGG: '' })
  expect(taken.REMARK).toBe(blankValues(periodic).REMARK)
})
