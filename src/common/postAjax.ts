import { stopWaiting, toast } from '@/host/dialogs'
import { post, type HttpReply } from '@/host/http'
import { pageStorage } from '@/host/storage'
import { frontWindow, openWindow } from '@/host/windows'
import { session } from './session'

export type Fields = Record<string, string | number>

/**
 * What became of a request. `message` is what the user should read: the server's reason for a refusal,
 * the network notice after a broken connection, and '' where the helper has said everything itself.
 */
export type Answer<T> =
  | { ok: true; data: T; message: string }
  | { ok: false; why: 'refused' | 'failed' | 'stopped'; data: T | undefined; message: string }

const loginPage = 'models/login/login'

const stopped = { ok: false, why: 'stopped', data: undefined, message: '' } as const

/** What most pages say when the server can't be reached, and many when it refuses. */
export const noNetwork = '网络连接异常!'

/**
 * Posts form fields to the chosen server. Never throws: every outcome is an answer.
 * A shorter `timeout` is for what the device can do as well.
 */
export function postAjax<T = unknown>(path: string, fields: Fields = {}, timeout?: number): Promise<Answer<T>> {
  return send(path, new URLSearchParams(Object.entries(fields).map(([name, value]) => [name, String(value)])), {}, timeout)
}

/** The same for the few operations that take JSON. */
export const postJson = <T = unknown>(path: string, body: object): Promise<Answer<T>> =>
  send(path, JSON.stringify(body), { 'Content-Type': 'application/json;charset=utf-8' })

/** The same for any other body. */
export async function send<T>(path: string, body: BodyInit, headers?: Record<string, string>, timeout?: number): Promise<Answer<T>> {
  const answer = await sendQuietly<T>(path, body, headers, timeout)
  if (!answer.ok && answer.why === 'failed') toast('网络连接异常')
  return answer
}

/** The same for what nobody has asked for: a broken connection is not worth a word. */
export async function sendQuietly<T>(path: string, body: BodyInit, headers: Record<string, string> = {}, timeout?: number): Promise<Answer<T>> {
  const server = pageStorage.get('vqServer')
  if (!server) {
    if (frontWindow()?.address !== loginPage) toast('请重新登陆!')
    return stopped
  }
  const [sender, token] = [session('staffIdVq'), session('tokenVq')]
  let reply: HttpReply | undefined
  try {
    reply = await post(server + path, body, { ...headers, 'X-Token': token }, timeout)
  } catch (error) {
    console.error(path, error)
  }
  // Whoever sent this has logged out, and nobody waits for its answer.
  if (sender && sender !== session('staffIdVq')) return stopped
  if (reply?.status === 401) {
    // Another request has renewed the session in the meantime.
    if (token !== session('tokenVq')) return sendQuietly(path, body, headers, timeout)
    // An earlier answer has brought the login up, which may be under way.
    if (frontWindow()?.address === loginPage) return stopped
    const interrupts = stopWaiting()
    toast('由于您长时间未操作，请重新登录！')
    openWindow(loginPage, { interrupts }, { id: loginPage })
    return stopped
  }
  return readReply<T>(reply)
}

/** The reply envelope as an answer: only the flag 1 is a success. */
export function readReply<T>(reply: HttpReply | undefined): Answer<T> {
  const body = reply?.body
  if (!body) return { ok: false, why: 'failed', data: undefined, message: noNetwork }
  const message = typeof body['message'] === 'string' ? body['message'] : ''
  const data = body['data'] as T
  return String(body['flag']) === '1' ? { ok: true, data, message } : { ok: false, why: 'refused', data, message }
}
