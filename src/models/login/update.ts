import { config } from '@/common/config'
import { postAjax } from '@/common/postAjax'
import { serverFile } from '@/common/session'
import { quitApp, restartApp } from '@/host/device'
import { alertDialog, confirmDialog, toast, waiting } from '@/host/dialogs'
import { downloadPackage, installedVersion, installPackage } from '@/host/package'

interface UpdateEntry {
  updateFileURL: string
  /** 1 a whole app, 0 the app's pages. */
  isAPK: string | number
}

/** What differs between the check at the start of the app and the one that the user asks for. */
interface Occasion {
  declined: () => void
  newest: string
  downloadFailed: string
}
const atStart: Occasion = { declined: quitApp, newest: '', downloadFailed: '下载更新文件失败！' }
export const onDemand: Occasion = { declined: () => {}, newest: '当前版本为最新版本!', downloadFailed: '下载更新文件失败！ ' }

/** The last usable entry decides: a whole app is taken itself, for pages the first entry of the list. */
export function chooseUpdate(entries: UpdateEntry[]): string | undefined {
  const last = entries.findLast(({ isAPK }) => ['0', '1'].includes(String(isAPK)))
  return (String(last?.isAPK) === '0' ? entries[0] : last)?.updateFileURL
}

/** Asks the server for a newer version, and installs it when the user agrees. */
export async function update(occasion = atStart) {
  const answer = await postAjax<UpdateEntry[] | null>('/hqlx/mob/QlxMobUpdateEdition/queryQlxMobUpdateEdition', {
    roleId: '04',
    localVerCode: installedVersion,
  })
  // Any other refusal doesn't tell which version is the newest.
  if (!answer.ok && answer.why === 'refused') return toast(answer.flag === '0' ? occasion.newest : '')
  if (!answer.ok) return toast(answer.message)
  if (!(await confirmDialog('发现有新版本，是否更新？', '更新提示', ['下次再说', '立即更新'], undefined))) return occasion.declined()
  const path = chooseUpdate(answer.data ?? [])
  if (path) await downloadWgt(serverFile(path), occasion.downloadFailed)
}

async function downloadWgt(url: string, failure: string) {
  const found = await waiting(() => downloadPackage(url), { text: '正在下载更新文件...' }).catch(() => undefined)
  if (!found) return alertDialog(failure, '更新提示')
  try {
    if (!(await installPackage(found, config.packageKey))) return
  } catch (error) {
    return alertDialog(`安装失败：${error instanceof Error ? error.message : error}`)
  }
  await alertDialog('应用资源更新！')
  restartApp()
}
