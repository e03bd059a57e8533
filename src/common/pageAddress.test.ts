/*
 * Checks how a form's address from the server becomes a page and a window id, and when opening it
 * ends in a message instead. Windows and dialogs are mocked, so the tests read what was asked of
 * them. Calls pile up from test to test, which is why the later ones clear the mocks first.
 */
import { expect, test, vi } from 'vitest'
import { toast } from '@/host/dialogs'
import { findWindow, openWindow, type AppWindow } from '@/host/windows'
import { formWindow, openForm, openFormView } from './pageAddress'

vi.mock('@/host/dialogs')
vi.mock('@/host/windows')
/**
 * Makes the next windows report this `sinfoId` as the one they show. The default '' fits params
 * without a `sinfoId`, so no message about another lift appears.
 */
const shows = (sinfoId = '') => vi.mocked(openWindow).mockReturnValue({ param: () => sinfoId } as Partial<AppWindow> as AppWindow)

const traction = { page: 'models/reportModel/140000/YYYJF/liftRecordDJ', id: 'liftRecordDJ' }

test.each([
  ['../reportModel/140000/YYYJF/liftRecordDJ.html', traction],
  ['../../models/reportModel/140000/YYYJF/liftRecordDJ.html', traction],
  ['/models/reportModel/140000/YYYJF/liftRecordDJ.html', traction],
  ['models/reportModel/140000/YYYJF/liftRecordDJ', traction],
  [' ../reportModel/510000/liftRecordFJ.html ', { page: 'models/reportModel/510000/liftRecordFJ', id: 'liftRecordFJ' }],
  ['', undefined],
  ['../', undefined],
  ['../login/login.html', undefined],
  ['../reportModel/../login/login.html', undefined],
  [null, undefined],
  [undefined, undefined],
])('the server\'s address %j names the window %j', (address, form) => {
  expect(formWindow(address)).toEqual(form)
})

test('a form opens as its own window, its view in the same one, and a row without a form says so', () => {
  const params = { reportCode: '1' }
  shows()
  openForm(traction.page, params)
  openFormView(traction.page, params)
  // The view differs in its page alone; the shared id is what keeps form and view in one window.
  expect(vi.mocked(openWindow).mock.calls).toEqual([
    [traction.page, params, { id: traction.id }],
    [`${traction.page}Detail`, params, { id: traction.id }],
  ])
  expect(toast).not.toHaveBeenCalled()
  // Neither null nor '' names a form, so both calls add a message and no window: the two opened
  // above stay the only ones.
  openForm(null, params)
  openFormView('', params)
  expect(openWindow).toHaveBeenCalledTimes(2)
  expect(toast).toHaveBeenCalledTimes(2)
})

test('a form that still stands open for another lift is not taken for this one', () => {
  vi.mocked(toast).mockClear()
  // The window that comes back still holds lift 7, though 8 was asked for.
  shows('7')
  openForm(traction.page, { sinfoId: '8' })
  expect(toast).toHaveBeenCalledExactlyOnceWith('另一台电梯的记录还没有关闭，请先处理')
})

test.each([
  ['models/login/login', 0],
  ['models/reportModel/140000/YYYJF/liftRecordDJ', 1],
])('where %s stands open, a form that is called the same opens %i times', (address, times) => {
  vi.mocked(openWindow).mockClear()
  vi.mocked(toast).mockClear()
  // Only the next lookup finds a window. Its address decides: one outside the report folder blocks
  // the form, one inside it gives way.
  vi.mocked(findWindow).mockReturnValueOnce({ address } as AppWindow)
  shows()
  openForm(`../reportModel/330000/${address.split('/').at(-1)}.html`, {})
  // Either the form opens or the user is told, never both, hence `1 - times`.
  expect([vi.mocked(openWindow).mock.calls.length, vi.mocked(toast).mock.calls.length]).toEqual([times, 1 - times])
})
