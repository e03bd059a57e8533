import { toastAtOnce, waitingFor } from './dialogs'
import { frontFrame } from './windows'

/** Does what the back key means for the front window. It is deaf while the waiting dialog shows, as it is to taps. */
export function goBack() {
  const front = frontFrame()
  if (!front || waitingFor.value.length) return
  if (front.backAction) front.backAction()
  else front.window.close()
}

/** Until when the browser's own back leaves the app. */
let openUntil = 0

let taker: (() => void) | undefined

/** Gives the back key to a sheet that may lie above another one, which the browser's event would close with it; nothing gives it back. */
export const giveBackKey = (action?: () => void) => void (taker = action)

/** A dialog or sheet above the front window takes the key itself, and closes; one that is closing doesn't. */
function sheetOpen() {
  const sheets = document.querySelectorAll('.van-popup:not(.van-toast, [class*=leave-active], [inert] *)')
  return [...sheets].some((sheet) => sheet.getClientRects().length > 0)
}

/**
 * Ties the browser's back and the phone's back key to the front window. Back leads from the app's entry in the
 * history to the one below, and the app steps forward again. Browsers skip entries that are made without a touch,
 * so the first tap makes the only one.
 */
export function installBackKey() {
  addEventListener('click', () => history.state === 'app' || history.pushState('app', ''), { capture: true, once: true })
  addEventListener('popstate', (event) => {
    const pressed = event.state !== 'app'
    if (pressed && !taker && sheetOpen()) return history.forward()
    // Sheets close at this event, and one that the press opens must stay.
    event.stopImmediatePropagation()
    if (!pressed) return
    // The key, unlike a tap on the page, leaves the field that is being typed in, and its text would not be taken.
    if (document.activeElement instanceof HTMLElement) document.activeElement.blur()
    if (taker) taker()
    else goBack()
    const wait = openUntil - Date.now()
    if (wait > 0) setTimeout(() => history.forward(), wait)
    else history.forward()
  })
}

/** What back means in the windows that nothing lies below: a second press within a second leaves the app. */
export function secondBackQuits() {
  toastAtOnce('再按一次退出应用')
  openUntil = Date.now() + 1000
}
