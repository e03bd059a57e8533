/*
 * Mounts forms into one element of the page and times them with their layout, for calls that come
 * from outside through the global object. measure compares a bare table with the record page and
 * then times taps; storing times drafts while it watches the frames. Both use the same place, so
 * an app has to be unmounted before the next is mounted. The stored settings and the replaced
 * fetch have to be there before either runs.
 */
import 'vant/lib/index.css'
import '@/style.css'
import { createApp, nextTick, type Component } from 'vue'
import { pageStorage } from '@/host/storage'
import { openWindow, windowKey } from '@/host/windows'
import { liftRecordDJ } from '@/models/reportModel/140000/periodicTraction'
import { liftRecordJJWu } from '@/models/reportModel/140000/supervisionMachineRoomless'
import RecordPage from '@/models/reportModel/engine/page/RecordPage.vue'
import { storeDraft } from '@/models/reportModel/engine/record/drafts'
import { vary, type RecordForm } from '@/models/reportModel/engine/form/form'
import { item } from '@/models/reportModel/engine/form/items'
import { openRecord } from '@/models/reportModel/engine/record/recordState'
import BareTable from './BareTable.vue'

const place = document.querySelector<HTMLElement>('#app')!

/** The form with each item a second time, in chapters of their own. */
const doubled = vary(liftRecordDJ, {
  regulation: {
    ...liftRecordDJ.regulation,
    chapters: { ...liftRecordDJ.regulation.chapters, ...Object.fromEntries([1, 2, 3, 4, 5, 6, 8].map((chapter) => [chapter + 10, '再次'])) },
  },
  items: liftRecordDJ.items.map((entry) => {
    const subs = entry.fields.filter((field) => field.kind === 'mark' && field.above && !field.hidden)
    // The sub-number begins after the item's code and one separator: with a code of 3 characters,
    // at index 4. The leading 1 turns a number that begins with 3 into one that begins with 13,
    // the chapter 3 + 10 added above.
    return item(`1${entry.number}`, entry.grade, subs.map((field) => Number(field.code.slice(entry.code.length + 1))))
  }),
})

/**
 * Sorts the given array in place and takes the middle: index 7 of 15 times.
 */
const median = (times: number[]) => times.sort((a, b) => a - b)[times.length >> 1]!

function mount(component: Component, form: RecordForm) {
  const start = performance.now()
  const app = createApp(component, { form }).provide(windowKey, openWindow('bench'))
  app.mount(place)
  // Reading the height forces the layout now, so that it falls within the measured time.
  void place.offsetHeight
  return { app, time: performance.now() - start }
}

function mounting(component: Component, form: RecordForm) {
  return median(
    Array.from({ length: 15 }, () => {
      const { app, time } = mount(component, form)
      app.unmount()
      return time
    }),
  )
}

/** From a tap on a result until the item, the counts and the conclusion stand in the page. */
async function tapping(form: RecordForm) {
  const { app } = mount(RecordPage, form)
  // The items are drawn after the rest.
  while (place.querySelectorAll('.item').length < form.items.length) await new Promise(requestAnimationFrame)
  const buttons = [...place.querySelectorAll<HTMLButtonElement>('.item .marks button[value="2"]')]
  const times: number[] = []
  for (const button of buttons) {
    const start = performance.now()
    button.click()
    await nextTick()
    void place.offsetHeight
    times.push(performance.now() - start)
    // A tap without effect would count as a fast one, so the run stops when the item's result
    // hasn't followed.
    const result = button.closest('.item')!.querySelector<HTMLSelectElement>('.item-result')!
    if (result.value !== '2') throw new Error(`${result.name} did not follow`)
  }
  app.unmount()
  return median(times)
}

/** Until a draft is in the database, and the longest gap between two frames meanwhile. */
async function storing() {
  const { app } = mount(RecordPage, liftRecordDJ)
  const record = app.runWithContext(() => openRecord(liftRecordDJ))
  // The first draft also loads the database.
  await storeDraft(record)
  // Drawing the page takes frames of its own.
  await new Promise((resolve) => setTimeout(resolve, 500))
  const times: number[] = []
  let [longest, last, running] = [0, 0, true]
  const frame = (now: number) => {
    // last is 0 until the first frame has come, and that frame has no gap to report yet.
    if (last) longest = Math.max(longest, now - last)
    last = now
    if (running) requestAnimationFrame(frame)
  }
  requestAnimationFrame(frame)
  for (let round = 0; round < 15; round++) {
    const start = performance.now()
    await storeDraft(record)
    times.push(performance.now() - start)
    await new Promise((resolve) => setTimeout(resolve, 50))
  }
  // The frame already asked for still comes, but asks for no other.
  running = false
  app.unmount()
  return { time: median(times), longest }
}

pageStorage.set('vqServer', location.origin)
pageStorage.set('staffIdVq', '7')
// The record starts empty: only the page itself is measured.
globalThis.fetch = async () => new Response('{"flag":"0"}')

const forms = { periodic: liftRecordDJ, supervision: liftRecordJJWu, doubled }

async function measure(name: keyof typeof forms) {
  const form = forms[name]
  // The times of this first series are dropped. Without it the bare table would bear the cost of
  // code that runs for the first time, and the limit drawn from it would rise.
  mounting(BareTable, form)
  return { bare: mounting(BareTable, form), page: mounting(RecordPage, form), tap: await tapping(form) }
}

// A string evaluated in the page can't reach the names inside a module, only global ones.
Object.assign(globalThis, { measure, storing })
