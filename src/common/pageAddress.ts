import { toast } from '@/host/dialogs'
import { textOf } from '@/host/text'
import { findWindow, openWindow, type Params } from '@/host/windows'
import { session } from './session'

const folder = 'models/reportModel/'

/**
 * The page and window of a form that the server names, such as "../reportModel/140000/YYYJF/liftRecordDJ.html".
 * The address is relative to the folder of any page group; the window is called as the form's file. It leads to no other page.
 */
export function formWindow(address: unknown): { page: string; id: string } | undefined {
  const path = typeof address === 'string' ? /^[./]*(?:models\/)?reportModel\/(?!.*\.\.\/)(.+?)(?:\.html)?$/.exec(address.trim())?.[1] : ''
  return path ? { page: folder + path, id: path.slice(path.lastIndexOf('/') + 1) } : undefined
}

/** The address of a form that no row of the server names, in the folder of the user's region. */
export const regionForm = (path: string) => `../reportModel/${session('regionCodeVq').slice(0, 2)}0000/${path}.html`

/** Opens the form at a server's address, or says that the row names none. */
export const openForm = (address: unknown, params: Params) => open(address, params, '')

/** The same for the form's read-only view, which has the form's window id. */
export const openFormView = (address: unknown, params: Params) => open(address, params, 'Detail')

function open(address: unknown, params: Params, view: '' | 'Detail') {
  const form = formWindow(address)
  // A form that is called as one of the app's own windows doesn't take its place.
  const inPlace = form && findWindow(form.id)
  if (!form || (inPlace && !inPlace.address.startsWith(folder))) return toast('该记录没有对应的表单，无法打开')
  const shown = openWindow(form.page + view, params, { id: form.id })
  // A record with unsaved entries comes back as it was, which may be another lift's.
  if (shown.param('sinfoId') !== textOf(params.sinfoId)) toast('另一台电梯的记录还没有关闭，请先处理')
}
