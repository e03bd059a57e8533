import { expect, test } from 'vitest'
import { formWindow } from './pageAddress'

const traction = { page: 'models/reportModel/140000/YYYJF/liftRecordDJ', id: 'liftRecordDJ' }

test.each([
  ['../reportModel/140000/YYYJF/liftRecordDJ.html', traction],
  ['../../models/reportModel/140000/YYYJF/liftRecordDJ.html', traction],
  ['/models/reportModel/140000/YYYJF/liftRecordDJ.html', traction],
  ['models/reportModel/140000/YYYJF/liftRecordDJ', traction],
  [' ../reportModel/510000/liftRecordFJ.html ', { page: 'models/reportModel/510000/liftRecordFJ', id: 'liftRecordFJ' }],
  ['', undefined],
  ['../', undefined],
  [null, undefined],
  [undefined, undefined],
])('the server\'s address %j names the window %j', (address, form) => {
  expect(formWindow(address)).toEqual(form)
})
