import { mayLose } from './dialogs'
import type { AppWindow } from './windows'

/** Keeps a page open while it holds something unsaved, and asks before a way back loses that. */
export function askBeforeLeaving(page: AppWindow, isUnsaved: () => boolean, question: string, leave = page.close) {
  page.keepWhile(isUnsaved)
  page.onBack(async () => {
    if (!isUnsaved() || (await mayLose(question, '返回', page))) leave()
  })
}
