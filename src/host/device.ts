export const isIos = () => /iPhone|iPad|iPod/.test(navigator.userAgent)
export const isAndroid = () => /Android/.test(navigator.userAgent)

/** Opens the dialler with the number; the device asks before it calls. */
export function dial(number: string) {
  location.href = `tel:${number.replace(/[^\d+*#,-]/g, '')}`
}

export const restartApp = () => location.reload()
