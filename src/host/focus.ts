import { watch } from 'vue'

/** Remembers what has the focus; the answer gives it back, without a jump of the page. */
export function keepFocus(): () => void {
  const holder = document.activeElement
  return () => {
    if (holder instanceof HTMLElement) holder.focus({ preventScroll: true })
  }
}

/** Gives the focus back when the sheet that took it closes. */
export function lendFocus(isOpen: () => boolean) {
  let giveBack: () => void
  watch(isOpen, (open) => {
    if (open) giveBack = keepFocus()
    else giveBack()
  })
}
