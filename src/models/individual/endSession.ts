import { loginKeys } from '@/common/session'
import { credentials } from '@/host/credentials'
import { confirmDialog } from '@/host/dialogs'
import { appStorage, pageStorage } from '@/host/storage'
import { findWindow, frames, unsavedWindow } from '@/host/windows'

/** What a person leaves behind for the pages besides the session: the agency's certificate, a copied record. */
const leftBehind = ['checkCode', 'copyType', 'copyRecord', 'copyUnitId']

/**
 * Goes back to the login window, and closes whatever the person had open, so that the next one finds nothing of it.
 * False when it holds entries that are to stay.
 */
export async function endSession(): Promise<boolean> {
  const unsaved = unsavedWindow()
  if (unsaved && !(await confirmDialog('打开的记录中有内容尚未上传或存储，仍要退出吗？', '提示', ['继续填写', '退出']))) {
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
