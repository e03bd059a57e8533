/*
 * Checks the date helpers and the field rules against fixed texts. The tests of "today" freeze the
 * clock at 16:30 UTC on 28 February 2026, which is already 00:30 on 1 March in UTC+8, so a day
 * taken from UTC would come out one too early. The rules share one table that gives each the texts
 * it must accept and those it must refuse.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { dateText, getNowFormatDate, pigment, timeCompute, withoutTime } from './dates'
import * as rules from './validators'

// A frozen clock or a stubbed zone would otherwise last into the next test.
afterEach(() => {
  vi.useRealTimers()
  vi.unstubAllEnvs()
})

test('dates as text', () => {
  // Months count from 0, so 2 is March. So late in the evening, a detour through UTC would give
  // the 8th in zones west of it.
  const date = new Date(2021, 2, 7, 23, 59)
  expect([dateText(date), dateText(date, 'month'), dateText(date, 'year')]).toEqual(['2021-03-07', '2021-03', '2021'])
})

test.each([
  ['2027-12-24 00:00:00', '2027-12-24'], ['2027-12-24T08:30:00.0', '2027-12-24'], ['2027-12-24', '2027-12-24'], ['2027-12-24 星期五', '2027-12-24 星期五'], ['/', '/'], ['', ''],
])('shows the date "%s" as "%s"', (text, date) => expect(withoutTime(text)).toBe(date))

test('today begins at midnight where the phone is', () => {
  vi.stubEnv('TZ', 'Asia/Shanghai')
  vi.useFakeTimers({ now: new Date('2026-02-28T16:30:00Z') })
  expect([getNowFormatDate(), getNowFormatDate(true)]).toEqual(['2026-03-01', '2026-03-01 00:30:00'])
})

test('counts the days by the calendar of UTC+8', () => {
  // No zone is stubbed here, so the counts must hold in whatever zone the tests run.
  vi.useFakeTimers({ now: new Date('2026-02-28T16:30:00Z') })
  expect(['2026-02-28', '2026-03-01', '2026-03-04', '2026-03-05'].map(timeCompute)).toEqual([-1, 0, 3, 4])
  // The colours follow the counts above: -1 is red, 0 and 3 are yellow, 4 is green.
  expect(['2026-02-28', '2026-03-01', '2026-03-04', '2026-03-05'].map(pigment)).toEqual([
    'status-red',
    'status-yellow',
    'status-yellow',
    'status-green',
  ])
})

test.each<[rule: Exclude<keyof typeof rules, 'strlen' | 'strCnLen' | 'length' | 'isLength' | 'cnlength'>, right: string[], wrong: string[]]>([
  ['isNumber', ['10', '7'], ['0', '05', '+5', '1.5', '3 ', '', '５', '5\n']],
  ['isInt', ['-12', '4'], ['0', '-0', '--1', '1-']],
  ['isPwd', ['abc123', 'A'.repeat(16)], ['abc12', 'a'.repeat(17), 'abc 123', 'abc-123', '密码密码密码']],
  ['isLoginName', ['张三a1'], ['', '张 三']],
  ['isCnName', ['张三'], ['张', '张三a', '张'.repeat(9)]],
  ['isIDCard', ['11010119900307123X', '110101199003311234'], ['110101199013071234', '110101199003001234', '11010119900307123']],
  ['isDate', ['2024-02-28', '2021-12-31', '2021-04-30'], ['2024-02-29', '2021-04-31', '0000-01-01', '2021-1-1', '2021-10-00']],
  ['isMobile', ['13812345678', '018812345678'], ['16812345678', '1381234567']],
  ['isTEL', ['0351-1234567', '010-12345678'], ['03511234567', '0351-123456']],
  ['isCharacter', ['Ab 1（一）《二》—；，。“三”！'], ['', '、', '？']],
])('%s', (rule, right, wrong) => {
  // Filtering leaves the misjudged texts themselves, so a failure shows which ones they were.
  expect(right.filter((text) => !rules[rule](text))).toEqual([])
  expect(wrong.filter(rules[rule])).toEqual([])
})

test('a Chinese character is as wide as two letters', () => {
  expect(['', 'ab', 'a好', '好好'].map(rules.strlen)).toEqual([0, 2, 3, 4])
})
