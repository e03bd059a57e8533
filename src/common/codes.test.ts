/*
 * Tests the fixed code tables and the dictionary loaded from the server. Storage is a map in
 * memory and `fetch` is replaced per test, so nothing leaves the process. The map is emptied
 * before each test, but within the first one every step builds on the list that the step before
 * left stored.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { toast } from '@/host/dialogs'
import * as codes from './codeTexts'
import { brand, liftName, loadDictionary, sex } from './dictionary'

// Replaces the module's functions with mocks, which lets a test assert that no toast was shown.
vi.mock('@/host/dialogs')

const stored = new Map<string, string>()
vi.stubGlobal('localStorage', {
  getItem: (key: string) => stored.get(key) ?? null,
  setItem: (key: string, value: string) => stored.set(key, value),
})

/**
 * Builds a new response for each call, because a body can be read only once.
 */
const answerWith = (reply: unknown) => vi.stubGlobal('fetch', () => Promise.resolve(new Response(JSON.stringify(reply))))
const entry = (dCode: string, dKey: unknown, dValue: string) => ({ dCode, dKey, dValue, dSort: 1 })

beforeEach(() => {
  stored.clear()
  stored.set('page.vqServer', 'http://server')
})

test('looks codes up in the list that was stored last', async () => {
  expect(liftName('1')).toBe('')

  // Key 1 comes twice and the first entry wins. The numeric key 3 is found by the text 3, and
  // `brand` reads the entries coded `liftBrand`, not `brand`.
  answerWith({ flag: '1', data: [entry('liftName', '1', '甲'), entry('liftName', '1', '乙'), entry('liftBrand', 3, '丙'), entry('brand', '3', '丁')] })
  await loadDictionary()
  expect([liftName(1), liftName('01'), liftName(undefined), brand('3'), sex('3')]).toEqual(['甲', '', '', '丙', ''])
  expect(JSON.parse(stored.get('page.dictionaryList')!)[0]).toEqual({ dCode: 'liftName', dKey: '1', dValue: '甲' })

  // A reply with flag 0 leaves the stored list alone, whereas the successful empty one after it
  // replaces the list.
  answerWith({ flag: '0', data: [] })
  await loadDictionary()
  expect(liftName('1')).toBe('甲')

  answerWith({ flag: '1', data: [] })
  await loadDictionary()
  expect(liftName('1')).toBe('')

  // Unreadable storage must act like an empty list instead of throwing.
  stored.set('page.dictionaryList', '{"broken')
  expect(liftName('1')).toBe('')
})

test('a new phone asks for the list once in a while and says nothing, however often its pages load', async () => {
  vi.useFakeTimers()
  const fetch = vi.fn(async () => new Response('', { status: 502 }))
  vi.stubGlobal('fetch', fetch)
  await Promise.all([loadDictionary(), loadDictionary()])
  await loadDictionary()
  // Forgets the calls made by the loads themselves, so that only the retries of the next minute
  // are counted.
  fetch.mockClear()
  await vi.advanceTimersByTimeAsync(60_000)
  // Three loads still make only four calls a minute; separate retries at that pace would make
  // twelve.
  expect(fetch).toHaveBeenCalledTimes(4)
  expect(toast).not.toHaveBeenCalled()
  vi.useRealTimers()
})

test.each<[translator: 'tastStateVQ' | 'DJKZFS' | 'newDJKZFSFy' | 'transKZFS' | 'zjContrlType' | 'SGLBFy' | 'liftNameImg' | 'liftTypeImg' | 'testTypeImg', cases: string[]]>([
  ['tastStateVQ', ['1 申请', '10 挂起', '11 ', ' 1 ', 'constructor ']],
  ['DJKZFS', ['5 按钮控制', '6 手柄开关操纵', '7 ']],
  ['newDJKZFSFy', ['5 按钮控制', '6 ', '7 手柄开关操纵']],
  ['transKZFS', ['1 按钮控制', '2 集选', '3 ']],
  ['zjContrlType', ['5 按钮控制', '6 按钮控制', '7 手柄开关操控', '8 手柄开关操控']],
  ['SGLBFy', ['2 改造', '4 移装']],
  ['liftNameImg', ['1 common/img/g_yysckdt.png', '12 ']],
  ['liftTypeImg', ['2 common/img/zdrxd.png', '5 ']],
  ['testTypeImg', ['3 common/img/jyreportjl.png', '8 common/img/zjreportbg.png', 'undefined common/img/zjreportbg.png']],
])('%s', (translator, cases) => {
  for (const line of cases) {
    // The greedy first group splits at the last space, so a line ending in a space expects an
    // empty text. ` 1 ` tests the code ` 1`, which must not match 1, and `constructor ` would
    // catch a lookup in a plain object.
    const [code, text] = /^(.*) (.*)$/.exec(line)!.slice(1)
    expect(codes[translator](code)).toBe(text)
  }
})

test('names the instruments that a record ticks', () => {
  // In the last case, 15 is ticked without a name and 16 named without a tick, so both are left
  // out.
  const sentences: [Record<string, string>, string][] = [
    [{}, ''],
    [{ YQSB1_1: '1', YQSB2_1: '0', YQSB3_1: '1' }, '温湿度计、绝缘电阻仪。'],
    [{ YQSB13_1: '1', YQSB14: '测速仪、转速表', YQSB14_1: '1', YQSB15: '', YQSB15_1: '1', YQSB16: '声级计' }, '其他、测速仪、转速表。'],
  ]
  for (const [record, sentence] of sentences) expect(codes.DJYQSB(record)).toBe(sentence)
})

test('a word for "no value" is none', () => {
  expect(['undefined', 'null', 'NULL', 'Null', '', undefined, 0].map(codes.filterNull)).toEqual(['', '', '', 'Null', '', undefined, 0])
})
