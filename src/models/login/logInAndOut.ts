import { config } from '@/common/config'
import { readReply, type Answer } from '@/common/postAjax'
import { loginKeys, mirrorSession, session, sessionKeys } from '@/common/session'
import { credentials, type Credential } from '@/host/credentials'
import { mayLose } from '@/host/dialogs'
import { post } from '@/host/http'
import { appStorage, pageStorage } from '@/host/storage'
import { textOf } from '@/host/text'
import { findWindow, frames, frontWindow, unsavedWindow } from '@/host/windows'

/** What the server tells of a person who logs in, the token among it. */
type Login = Record<string, unknown>

const serverOf = (area: string) => (area === '1' ? config.areaServerBase : config.generalServerBase)

/** Leads the pages' requests to the area's server. */
export function chooseArea(area: string) {
  for (const storage of [appStorage, pageStorage]) {
    storage.set('vqServer', serverOf(area))
    storage.set('vqAreaId', area)
  }
}

/** Asks the area's server for a session. After a refusal no start opens the last one either, until a login has succeeded. */
export async function askForSession({ account, digest }: Credential, area: string, timeout?: number): Promise<Answer<Login>> {
  const fields = new URLSearchParams({ loginame: account, passwd: digest, unitDist: '04', appSign: '2' })
  const reply = await post(`${serverOf(area)}/hqlx/login/Logins/staffsLogin`, fields, undefined, timeout).catch(() => undefined)
  const answer = readReply<Login | undefined>(reply)
  if (answer.ok) return { ...answer, data: answer.data ?? {} }
  if (answer.why === 'failed') return answer
  await credentials.clear()
  return { ...answer, message: '账号或者密码错误！' }
}

export function keepSession(login: Login) {
  // To whoever goes on working it brings a new token alone: the home page has asked for newer data of his agency.
  const goesOn = findWindow('main') && session('staffIdVq') === textOf(login.staffId)
  for (const key of sessionKeys) appStorage.set(key, goesOn && key !== 'tokenVq' ? session(key) : textOf(login[key.replace(/Vq$/, '')]))
  pageStorage.set('unitIdwq', appStorage.get('unitIdVq'))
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

/** What a person leaves behind for the pages besides the session: the agency's certificate, copied records. */
const leftBehind = ['checkCode', 'copyType', 'copyRecord', 'copyUnitId', 'copyReportType', 'copyReportRecord', 'copyReportUnitId']

/**
 * Goes back to the login window, and closes whatever the person had open, so that the next one finds nothing of it.
 * False when it holds entries that are to stay.
 */
export async function endSession(): Promise<boolean> {
  const unsaved = unsavedWindow()
  if (unsaved && !(await mayLose('打开的页面中有内容尚未保存，仍要退出吗？', '退出', frontWindow()))) {
    unsaved.show()
    return false
  }
  for (const key of [...loginKeys, ...leftBehind]) pageStorage.remove(key)
  const launch = findWindow('login')
  launch?.show()
  for (const { window } of [...frames]) if (window !== launch) window.close()
  return true
}

/** Ends the session for good: nothing stays on the device that logs in. */
export async function logOut() {
  if (!(await endSession())) return
  for (const key of loginKeys) appStorage.remove(key)
  await credentials.clear()
}
