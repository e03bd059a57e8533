/*
 * Draws the choice of a second inspector and reads from the markup whom it offers. The session
 * belongs to '7', and the mocked picker prints nothing but names, so the digits found are the
 * staff left to choose from.
 */
import { createSSRApp } from 'vue'
import { renderToString } from 'vue/server-renderer'
import { expect, it, vi } from 'vitest'
import { stateKey } from '../record/recordState'
import { entriesKey } from './entries'
import SecondInspector from './SecondInspector.vue'

const people = ['6', '7', '8'].map((staffId) => ({ staffId, staffName: `inspector ${staffId}` }))
vi.mock('@/common/session', () => ({ session: () => '7' }))
// This factory is hoisted above people, which works because people is read only once
// useStaffChoice is called.
vi.mock('../record/staff', () => ({ useStaffChoice: () => ({ people, nameOf: () => undefined }) }))
vi.mock('../parts/StaffPicker.vue', () => ({ default: (props: { people: typeof people }) => props.people.map(({ staffName }) => staffName).join() }))

// On a record of '6' the viewer '7' is offered himself; where no inspector is named, he is left
// out as if it were his own.
it.each([['his own', '7', '6,8'], ["a colleague's", '6', '7,8'], ['one that names nobody', '', '6,8']])('offers on %s nobody who is in charge of the record', async (_, inspector, offered) => {
  const page = createSSRApp(SecondInspector)
    .provide(stateKey, { inspector, page: { param: () => '' } } as never)
    .provide(entriesKey, { values: {}, isMissing: () => false, contested: () => ({}) } as never)
  const html = await renderToString(page)
  expect([...html.matchAll(/inspector (\d)/g)].map(([, staffId]) => staffId).join()).toBe(offered)
})
