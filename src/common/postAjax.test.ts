/*
 * Checks what becomes of a request when its sender changes, its session expires or the server
 * writes "null" as text. Only the HTTP call, dialogs, storage and session are replaced; the
 * windows are the real ones, so a test logs in by changing the session and closing the login page.
 * The shared login is state of the module that outlives a test, so one that was left has to be
 * ended with a tap.
 */
import { beforeEach, expect, it, vi } from 'vitest'
import { post } from '@/host/http'
import { findWindow, frames } from '@/host/windows'
import { postAjax } from './postAjax'

/**
 * The mock factories run before the rest of this module, so the session they read must be hoisted
 * with them.
 */
const { session } = vi.hoisted(() => ({ session: { staffIdVq: '7', tokenVq: 'old' } }))
vi.mock('@/host/dialogs', () => ({ toast: () => {} }))
vi.mock('@/host/http', () => ({ post: vi.fn() }))
// Every key yields a server address, so no request stops for want of one.
vi.mock('@/host/storage', () => ({ pageStorage: { get: () => 'https://inspection.example' } }))
vi.mock('./session', () => ({ session: (key: 'staffIdVq' | 'tokenVq') => session[key] }))

let tap = () => {}
// Keeps the listener that a login left unfinished registers, so that `tap` can play the user's
// next click.
vi.stubGlobal('addEventListener', (_: string, listener: () => void) => void (tap = listener))

beforeEach(() => {
  Object.assign(session, { staffIdVq: '7', tokenVq: 'old' })
  vi.mocked(post).mockReset()
})

it.each([
  ['gets it', '7', { ok: true, data: 'records' }],
  ['gets none after a logout', '', { ok: false, why: 'stopped', data: undefined }],
  ['gets none after the login of another person', '8', { ok: false, why: 'stopped', data: undefined }],
])('whoever has asked for an answer %s', async (_, staffIdVq, answer) => {
  // The session changes while the request is under way, so the answer arrives for someone who may
  // no longer be there.
  vi.mocked(post).mockImplementationOnce(async () => {
    Object.assign(session, { staffIdVq })
    return { status: 200, body: { flag: '1', data: 'records' } }
  })
  expect(await postAjax('/records')).toMatchObject(answer)
})

it('what a server calls null is nothing, wherever it stands', async () => {
  // 'null' and 'NULL' become '', at any depth. A real null, the number 0 and 'Null', which may be
  // a person's name, stay as they are.
  const data = { rows: [{ origlCode: 'null', spirNum: null, userName: 'Null', sum: 0 }], total: 1, next: 'NULL' }
  vi.mocked(post).mockResolvedValueOnce({ status: 200, body: { flag: '1', data } })
  expect((await postAjax('/tasks')).data).toEqual({ rows: [{ origlCode: '', spirNum: null, userName: 'Null', sum: 0 }], total: 1, next: '' })
})

it.each([
  ['is asked again after the login', '7', { tokenVq: 'new' }, 'new', { ok: true }, 4],
  ['is asked again only once', '7', { tokenVq: 'new' }, 'newer', { why: 'failed' }, 4],
  ['ends with a login that is left', '7', {}, 'new', { why: 'stopped' }, 2],
  ['is nothing that another person asks', '7', { tokenVq: 'new', staffIdVq: '8' }, 'new', { why: 'stopped' }, 2],
  ['is not sent without a name', '', { tokenVq: 'new', staffIdVq: '7' }, 'new', { why: 'stopped' }, 2],
])('what an expired session has refused %s', async (_, staffIdVq, login, valid, answer, asked) => {
  Object.assign(session, { staffIdVq })
  // The server accepts one token alone. In the row with 'newer' even the renewed token fails,
  // which shows that a second 401 brings up no further login.
  vi.mocked(post).mockImplementation(async (_, __, headers) => (headers!['X-Token'] === valid ? { status: 200, body: { flag: '1' } } : { status: 401, body: undefined }))
  const answers = Promise.all([postAjax('/tasks'), postAjax('/lifts')])
  // Both requests were refused, yet they wait for one login page between them.
  await vi.waitFor(() => expect(frames).toHaveLength(1))
  // The session must change before the page closes, because the waiting requests compare tokens as
  // soon as it has.
  Object.assign(session, login)
  findWindow('models/login/login')!.close()
  expect(await answers).toMatchObject([answer, answer])
  // Four calls are two requests sent twice; two mean that neither was repeated.
  expect(post).toHaveBeenCalledTimes(asked)
  // Ends a login that was left without a new token; otherwise the next case would find it settled
  // and never see a login page.
  tap()
})

it('a login that is left comes back with the next tap alone', async () => {
  vi.mocked(post).mockResolvedValue({ status: 401, body: undefined })
  const leave = async () => {
    await vi.waitFor(() => expect(frames).toHaveLength(1))
    findWindow('models/login/login')!.close()
  }
  const [first] = await Promise.all([postAjax('/records'), leave()])
  // The second request opens no login page. If it did, nobody would close it and the test would
  // hang.
  expect([first, await postAjax('/pictures')]).toMatchObject([{ why: 'stopped' }, { why: 'stopped' }])
  tap()
  await Promise.all([postAjax('/records'), leave()])
  tap()
})
