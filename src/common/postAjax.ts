import { toast } from '@/host/dialogs'
import { post, type HttpReply } from '@/host/http'
import { pageStorage } from '@/host/storage'
import { closed, frontWindow, openWindow } from '@/host/windows'
import { filterNull } from './codeTexts'
import { session } from './session'

export type Fields = Record<string, string | number>

/**
 * What became of a request. `message` is what the user should read: the server's reason for a refusal,
 * the network notice after a broken connection, and '' where the helper has said everything itself.
 */
export type Answer<T> =
  | { ok: true; data: T; message: string }
  | { ok: false; why: 'refused' | 'failed' | 'stopped'; data: T | undefined; message: string; flag?: string }

const loginPage = 'models/login/login'

const stopped = { ok: false, why: 'stopped', data: undefined, message: '' } as const
/** The session has expired, and nobody has renewed it. */
const interrupted = { ...stopped, message: '刚才的操作没有完成，请再试一次。' }

/** What most pages say when the server can't be reached, and many when it refuses. */
export const noNetwork = '网络连接异常!'

/**
 * Posts form fields to the chosen server. Never throws: every outcome is an answer.
 * A shorter `timeout` is for what the device can do as well.
 */
export function postAjax<T = unknown>(path: string, fields: Fields = {}, timeout?: number): Promise<Answer<T>> {
  return send(path, formBody(fields), {}, timeout)
}

const formBody = (fields: Fields) => new URLSearchParams(Object.entries(fields).map(([name, value]) => [name, String(value)]))

/** The same for what nobody has asked for: a broken connection is not worth a word. */
export const postQuietly = <T = unknown>(path: string, fields: Fields = {}): Promise<Answer<T>> => sendQuietly(path, formBody(fields))

/** The same for the few operations that take JSON. */
export const postJson = <T = unknown>(path: string, body: object): Promise<Answer<T>> =>
  send(path, JSON.stringify(body), { 'Content-Type': 'application/json;charset=utf-8' })

/** The same for any other body. */
export async function send<T>(path: string, body: BodyInit, headers?: Record<string, string>, timeout?: number): Promise<Answer<T>> {
  const answer = await sendQuietly<T>(path, body, headers, timeout)
  if (!answer.ok && answer.why === 'failed') toast('网络连接异常')
  return answer
}

async function sendQuietly<T>(path: string, body: BodyInit, headers: Record<string, string> = {}, timeout?: number): Promise<Answer<T>> {
  const server = pageStorage.get('vqServer')
  if (!server) {
    if (frontWindow()?.address !== loginPage) toast('请重新登陆!')
    return stopped
  }
  async function ask(): Promise<HttpReply | undefined> {
    try {
      return await post(server + path, body, { ...headers, 'X-Token': session('tokenVq') }, timeout)
    } catch (error) {
      console.error(path, error)
    }
  }
  const [sender, token] = [session('staffIdVq'), session('tokenVq')]
  // Once whoever sent this has logged out, nobody waits for its answer.
  const hasLeft = () => sender && sender !== session('staffIdVq')

  let reply = await ask()
  if (reply?.status === 401 && !hasLeft()) {
    const isRenewed = await renewed(token)
    // A logout in another tab of the browser has left the request without a name.
    if (!isRenewed || !sender) return interrupted
    if (!hasLeft()) reply = await ask()
  }
  return hasLeft() ? stopped : readReply<T>(reply)
}

/** The login that an expired session has brought up, for all requests that wait for it. */
let login: Promise<void> | undefined

/** Whether there is a newer token, after a login where no other request has brought one. */
async function renewed(token: string): Promise<boolean> {
  if (token === session('tokenVq') && (login || frontWindow()?.address !== loginPage)) await (login ??= logInAgain(token))
  return token !== session('tokenVq')
}

/** Opens the login page, which logs in by itself where it can, and settles when that has closed. */
async function logInAgain(token: string) {
  toast('由于您长时间未操作，请重新登录！')
  await closed(openWindow(loginPage, {}, { id: loginPage, first: true }))
  const end = () => (login = undefined)
  // Whoever has left it finds it again with his next tap, not for what was still on its way.
  if (token === session('tokenVq')) addEventListener('click', end, { capture: true, once: true })
  else end()
}

/** What a server has sent, without its words for "no value". A large task has tens of thousands of values, so they change in their place. */
function withoutNull(data: unknown): unknown {
  if (!data || typeof data !== 'object') return filterNull(data)
  const values = data as Record<string, unknown>
  for (const name in values) {
    const value = values[name]
    if (typeof value === 'object' || filterNull(value) !== value) values[name] = withoutNull(value)
  }
  return data
}

/** The reply envelope as an answer: only the flag 1 is a success. */
export function readReply<T>(reply: HttpReply | undefined): Answer<T> {
  const body = reply?.body
  if (!body) return { ok: false, why: 'failed', data: undefined, message: noNetwork }
  const message = typeof body['message'] === 'string' ? filterNull(body['message']) : ''
  const data = withoutNull(body['data']) as T
  const flag = String(body['flag'])
  return flag === '1' ? { ok: true, data, message } : { ok: false, why: 'refused', data, message, flag }
}
