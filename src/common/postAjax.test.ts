import { expect, it, vi } from 'vitest'
import { post } from '@/host/http'
import { postAjax } from './postAjax'
import { session } from './session'

vi.mock('@/host/http', () => ({ post: vi.fn() }))
vi.mock('@/host/storage', () => ({ pageStorage: { get: () => 'https://inspection.example' } }))
vi.mock('./session', () => ({ session: vi.fn(() => '7') }))

it.each([
  ['gets it', '7', { ok: true, data: 'records' }],
  ['gets none after a logout', '', { ok: false, why: 'stopped', data: undefined }],
  ['gets none after the login of another person', '8', { ok: false, why: 'stopped', data: undefined }],
])('whoever has asked for an answer %s', async (_, loggedIn, answer) => {
  vi.mocked(session).mockReturnValue('7')
  vi.mocked(post).mockImplementationOnce(async () => {
    vi.mocked(session).mockReturnValue(loggedIn)
    return { status: 200, body: { flag: '1', data: 'records' } }
  })
  expect(await postAjax('/records')).toMatchObject(answer)
})
