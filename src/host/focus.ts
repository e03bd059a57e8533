/** Remembers what has the focus; the answer gives it back, without a jump of the page. */
export function keepFocus(): () => void {
  const holder = document.activeElement
  return () => {
    if (holder instanceof HTMLElement) holder.focus({ preventScroll: true })
  }
}
