/** Where a field stands in the page. An item's own result moves along with its lines: the place is the item. */
export function placeOf(page: Element, code: string): Element | null {
  const control = page.querySelector(`[name="${code}"]`)
  return control?.closest('.own')?.parentElement ?? control
}

/** Scrolls to a place; what is tall is shown from its beginning. */
export const bringIntoView = (place: Element) => place.scrollIntoView({ block: place.clientHeight > innerHeight / 3 ? 'start' : 'center' })
