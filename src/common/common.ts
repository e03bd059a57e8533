// Agreed for every page, also for those that are yet to come: what none uses now stays.
import { ActionSheet, DatePicker, PickerGroup, Popup, TimePicker, type ActionSheetAction } from 'vant'
import { h, nextTick, reactive, ref, type VNode } from 'vue'
import { ask, toast } from '@/host/dialogs'
import { pageStorage } from '@/host/storage'
import { closed, frames, frontWindow, openWindow, type Params } from '@/host/windows'
import { dateText, formatter } from './dates'
import { draw } from './draw'
import { pickDate } from './pickDate'
import { noNetwork, postAjax } from './postAjax'

interface Closing {
  closeFlag: '1'
  /** What the page left in page storage under `returnData`. */
  returnInfo?: unknown
}

/** Opens a page and tells when it has closed. */
export async function openPage(url: string, id: string, extra: Params, callback: (closing: Closing) => void) {
  await closed(openWindow(url, extra, { id }))
  const returned = pageStorage.get('returnData')
  if (returned) pageStorage.set('returnData', '')
  callback(returned ? { closeFlag: '1', returnInfo: JSON.parse(returned) } : { closeFlag: '1' })
}

export const closePage = () => frontWindow()?.close()

/** Lets the user pick a date and a time for the field. */
export function getDateTime(element: HTMLInputElement) {
  const now = new Date()
  const date = ref(dateText(now).split('-'))
  const time = ref([now.getHours(), now.getMinutes()].map((part) => String(part).padStart(2, '0')))
  const show = ref(true)
  const close = () => (show.value = false)
  const confirm = () => {
    element.value = `${date.value.join('-')} ${time.value.join(':')}`
    close()
  }
  const pickers = () => [
    h(DatePicker, { modelValue: date.value, 'onUpdate:modelValue': (value: string[]) => (date.value = value), formatter }),
    h(TimePicker, { modelValue: time.value, 'onUpdate:modelValue': (value: string[]) => (time.value = value), formatter }),
  ]
  const remove = draw(() =>
    h(Popup, { show: show.value, 'onUpdate:show': close, position: 'bottom', onClosed: () => remove() }, () =>
      h(PickerGroup, { title: '', tabs: ['日期', '时间'], onConfirm: confirm, onCancel: close }, pickers),
    ),
  )
}

/** Two fields for the same month. */
const twins: Record<string, string> = { P2_9_4_1: 'P2_9_4_2', P2_9_4_2: 'P2_9_4_1' }

/** Lets the user pick a month for the field and its twin, or say that the field has none. */
export async function setDateMonthAndXieGang(element: HTMLInputElement) {
  const month = await pickDate('month', '/', [element.value])
  if (!month) return
  element.value = month
  const twin = element.closest('.window')!.querySelector<HTMLInputElement>(`[name="${twins[element.name]}"]`)
  if (twin && month !== '/') twin.value = month
}

/** Enters in a supervision record who has fitted the lift, by which licence, and the emergency number. What the register doesn't know stays as it is. */
export async function getLiftData(liftId: string, record: Partial<Record<'SGDWMC' | 'SGDWXKZBH' | 'YJJYDH', string>>) {
  const answer = await postAjax<Partial<Record<'fixUnit' | 'fixNum' | 'rescueCall', string | null>> | null>('/hqlx/vrmo/QlxVrmoLift/queryQlxVrmoLiftByLiftId', { liftId })
  if (!answer.ok) return toast(answer.why === 'stopped' ? answer.message : noNetwork)
  const { fixUnit, fixNum, rescueCall } = answer.data ?? {}
  if (fixUnit) record.SGDWMC = fixUnit
  if (fixNum) record.SGDWXKZBH = fixNum
  if (rescueCall) record.YJJYDH = rescueCall
}

const sheet = reactive({ show: false, actions: [] as ActionSheetAction[] })
let sheetDrawn = false

/** Lets the user choose one of the texts; the one sheet serves every call. */
export function getActionSheet<Value>(listArr: string[], valueArr: Value[], callback: (choice: { chooseText: string; chooseValue: Value }) => void) {
  sheet.actions = listArr.map((name, index) => ({
    name,
    async callback() {
      // The work may ask again, with the same sheet.
      sheet.show = false
      await nextTick()
      callback({ chooseText: name, chooseValue: valueArr[index]! })
    },
  }))
  sheet.show = true
  if (sheetDrawn) return
  sheetDrawn = true
  draw(() => h(ActionSheet, { ...sheet, 'onUpdate:show': (show: boolean) => (sheet.show = show), cancelText: '取消' }))
}

/** Asks for a line of text; a tap beside the question ends it without an answer. */
export async function showPrompt(
  title: string,
  tip: string,
  placeholder: string,
  defaultText: string,
  [cancelButtonText, confirmButtonText]: [string, string],
  callback: (answer: { index: '0' | '1'; value: string }) => void,
) {
  let value = defaultText
  const key = Symbol()
  const input = () =>
    h('input', {
      key,
      name: 'promptBtn',
      maxlength: 100,
      placeholder,
      value,
      style: 'width: 100%; height: 44px; margin-top: 12px; padding: 0 8px',
      onInput: (event: Event) => (value = (event.target as HTMLInputElement).value),
      // The dialog can't be focused before it shows.
      onVnodeMounted: ({ el }: VNode) => requestAnimationFrame(() => (el as HTMLInputElement).focus()),
    })
  const text = { title, message: () => h('div', [tip, input()]), showCancelButton: true, cancelButtonText, confirmButtonText, closeOnClickOverlay: true }
  // A login in front of the page isn't who asks.
  const page = frames.findLast(({ visible, parent, first }) => visible && !parent && !first)?.window
  if (await ask({ ...text, onCancel: () => callback({ index: '0', value: '' }) }, page)) callback({ index: '1', value })
}
