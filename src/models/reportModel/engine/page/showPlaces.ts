/** Where fields stand in the page, from the top. An item's own result moves along with its lines: the place is the item. */
function elementsAt(page: Element, codes: Iterable<string>): Element[] {
  const names = Array.from(codes, (code) => `[name="${code}"]`)
  return Array.from(names.length ? page.querySelectorAll(names.join()) : [], (control) => control.closest('.own')?.parentElement ?? control)
}

/** Scrolls to a place; what is tall is shown from its beginning. A table that scrolls by itself shows its first marked cell. */
function bringIntoView(place: Element) {
  place.scrollIntoView({ block: place.clientHeight > innerHeight / 3 ? 'start' : 'center' })
  place.querySelector('td.missing')?.scrollIntoView({ block: 'nearest', inline: 'nearest' })
}

/** Shows the topmost of some places of a page. */
export function showFirst(page: Element, codes: Iterable<string>) {
  const [first] = elementsAt(page, codes)
  if (first) bringIntoView(first)
}

/** Where the last tap has led. */
let shown: Element | undefined

/**
 * Leads to the next place that one of the form's titles counts, chapter after chapter; after the last one the first follows.
 * When the one before is out of view, it begins below the tapped line, with what that counts itself.
 */
export function showNext({ currentTarget }: Event) {
  const line = currentTarget as HTMLElement
  const paper = line.closest('main')!
  const top = (place: Element) => place.getBoundingClientRect().top
  const [begin, end] = [line.getBoundingClientRect().bottom, paper.getBoundingClientRect().bottom]
  const inView = shown && paper.contains(shown) && top(shown) >= begin - 1 && top(shown) < end
  const from = inView ? top(shown!) + 1 : begin - 1
  const counting = !inView && line.dataset.counted ? [line] : [...paper.querySelectorAll<HTMLElement>('[data-counted]')]
  const places = elementsAt(paper, counting.flatMap((title) => title.dataset.counted!.split(',')))
  shown = places.find((place) => top(place) > from) ?? places[0]
  if (shown) bringIntoView(shown)
}
