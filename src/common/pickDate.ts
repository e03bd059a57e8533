import { h } from 'vue'
import { keepFocus } from '@/host/focus'
import { dateText, type DateKind } from './dates'
import { draw } from './draw'

let picking = false

/** What a picker opens on: the first of the texts that is a date. What it leaves open, such as a month's day, is today's. */
function firstOffer(kind: DateKind, texts: string[]): string[] {
  const given = texts.find((text) => /^\d{4}(-\d\d)*($| )/.test(text)) ?? ''
  return dateText(new Date(), kind).split('-').map((today, part) => given.slice(0, 10).split('-')[part] || today)
}

/**
 * Lets the user pick a date, or say that there is none, which gives `none`; `offers` are what the picker may open on.
 * Undefined when he leaves the picker with neither.
 */
export async function pickDate(kind: DateKind, none: '' | '/', offers: string[]): Promise<string | undefined> {
  // Until the picker shows, a second tap still reaches the field.
  if (picking) return undefined
  picking = true
  const giveBack = keepFocus()
  try {
    const { default: DatePopup } = await import('./DatePopup.vue')
    return await new Promise((resolve) => {
      const onClosed = () => {
        remove()
        resolve(undefined)
      }
      const remove = draw(() => h(DatePopup, { kind, none, offer: firstOffer(kind, offers), onPicked: resolve, onClosed }))
    })
  } finally {
    picking = false
    giveBack()
  }
}
