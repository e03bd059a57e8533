import { onMounted, type Ref } from 'vue'

/**
 * Keeps what stands in the middle of a long page there when the page gets another width: on a turned phone every line has
 * another height. What scrolls by itself (`data-whole`) fills the page, and is shown from its beginning.
 */
export function useKeptPlace(root: Readonly<Ref<HTMLElement | null>>) {
  let middle: Element | null = null
  /** How much of it lies above the middle. */
  let above = 0
  let pause: ReturnType<typeof setTimeout>

  function findMiddle(page: HTMLElement) {
    const { x, y, width, height } = page.getBoundingClientRect()
    const element = document.elementFromPoint(x + width / 2, y + height / 2)
    middle = element?.closest('[data-whole]') ?? element
    const place = middle?.getBoundingClientRect()
    if (place) above = (y + height / 2 - place.y) / place.height
  }

  function restoreMiddle(page: HTMLElement) {
    if (!middle || !page.contains(middle)) return
    if (middle.matches('[data-whole]')) return middle.scrollIntoView()
    const [shown, place] = [page, middle].map((element) => element.getBoundingClientRect()) as [DOMRect, DOMRect]
    page.scrollTop += place.y + above * place.height - shown.y - shown.height / 2
  }

  onMounted(() => {
    const page = root.value!
    let width = page.clientWidth
    page.addEventListener('scroll', () => {
      clearTimeout(pause)
      pause = setTimeout(findMiddle, 100, page)
    })
    new ResizeObserver(() => {
      // A page that is put aside has no width.
      if (!page.clientWidth || page.clientWidth === width) return
      width = page.clientWidth
      restoreMiddle(page)
    }).observe(page)
  })
}
