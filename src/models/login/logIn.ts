import { config } from '@/common/config'
import { readReply, type Answer } from '@/common/postAjax'
import { mirrorSession, session, sessionKeys } from '@/common/session'
import { credentials, type Credential } from '@/host/credentials'
import { post } from '@/host/http'
import { appStorage, pageStorage } from '@/host/storage'
import { textOf } from '@/host/text'

/** What the server tells of a person who logs in, the token among it. */
type Login = Record<string, unknown>

/** Asks the area's server for a session. After a refusal no start opens the last one either, until a login has succeeded. */
export async function askForSession({ account, digest }: Credential, area: string, timeout?: number): Promise<Answer<Login>> {
  const server = area === '1' ? config.areaServerBase : config.generalServerBase
  for (const storage of [appStorage, pageStorage]) {
    storage.set('vqServer', server)
    storage.set('vqAreaId', area)
  }
  const fields = new URLSearchParams({ loginame: account, passwd: digest, unitDist: '04', appSign: '2' })
  const reply = await post(`${server}/hqlx/login/Logins/staffsLogin`, fields, undefined, timeout).catch(() => undefined)
  if (!reply?.body) return { ok: false, why: 'failed', data: undefined, message: '网络连接异常!' }
  const answer = readReply<Login | undefined>(reply.body)
  if (answer.ok) return { ...answer, data: answer.data ?? {} }
  await credentials.clear()
  return { ...answer, message: '账号或者密码错误！' }
}

export function keepSession(login: Login) {
  pageStorage.set('unitIdwq', textOf(login.unitId))
  for (const key of sessionKeys) appStorage.set(key, textOf(login[key.replace(/Vq$/, '')]))
  mirrorSession()
}

/** Takes a new token for whoever is logged in, without a word. */
export async function renewSession() {
  const credential = session('tokenVq') && (await credentials.read())
  if (!credential) return
  const answer = await askForSession(credential, pageStorage.get('vqAreaId'))
  // A logout in the meantime stands.
  if (answer.ok && textOf(answer.data.staffId) === session('staffIdVq')) keepSession(answer.data)
}
