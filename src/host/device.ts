export const isIos = () => /iPhone|iPad|iPod/.test(navigator.userAgent)
export const isAndroid = () => /Android/.test(navigator.userAgent)

/** With "*" or "#" a number is a code that changes the phone's settings. At a comma the phone waits before it sends an extension. */
const dialled = (number: string) => number.replace(/[^\d+,]/g, '').replace(/(?!^)\+/g, '')

/** The address that opens the dialler with the number; the device asks before it calls. */
export const callLink = (number: string) => `tel:${dialled(number)}`

/** The address that opens a text message to the number; "?&" is read by every kind of phone. */
export const smsLink = (number: string, text: string) => `sms:${dialled(number)}?&body=${encodeURIComponent(text)}`

export function dial(number: string) {
  location.href = callLink(number)
}

export const restartApp = () => location.reload()

/** Ends the app where the browser lets a page do so, else leaves it for an empty page. */
export function quitApp() {
  window.close()
  location.replace('about:blank')
}
