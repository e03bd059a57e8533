/*
 * Checks which entries of a record `getLiftData` overwrites, with the request mocked.
 */
import { expect, test, vi } from 'vitest'
import { getLiftData } from './common'
import { postAjax } from './postAjax'

vi.mock('./postAjax')

// Null and empty values keep the old entry, and a null answer keeps the whole record.
test.each([
  [{ fixUnit: '安装公司', fixNum: 'TS1', rescueCall: '96333' }, { SGDWMC: '安装公司', SGDWXKZBH: 'TS1', YJJYDH: '96333' }],
  [{ fixUnit: '安装公司', fixNum: null, rescueCall: '' }, { SGDWMC: '安装公司', YJJYDH: '119' }],
  [null, { SGDWMC: '旧公司', YJJYDH: '119' }],
])('of a lift that the register tells as %j the record has %j', async (data, filled) => {
  vi.mocked(postAjax).mockResolvedValueOnce({ ok: true, data, message: '' })
  // Made anew for each case, since the call changes it in place.
  const record = { SGDWMC: '旧公司', YJJYDH: '119' }
  await getLiftData('7', record)
  expect(record).toEqual(filled)
})
