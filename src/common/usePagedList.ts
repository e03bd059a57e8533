import { reactive } from 'vue'
import { toast } from '@/host/dialogs'
import { isOverdue } from '@/host/http'
import { textOf } from '@/host/text'
import { noNetwork, postAjax, type Answer, type Fields } from './postAjax'
import { turns } from './turns'

export const pageSize = 10

type Page<Row> = { rows?: Row[]; total?: number | string } | null

interface Query<Row> {
  path: string
  /** The list's own fields, read anew for every request. */
  fields: () => Fields
  /** Readies the rows of a page before they show. */
  prepare?: (rows: Row[]) => Promise<Row[]>
  /** The rows that the device holds, shown in place of the list when the server can't be reached. */
  offline?: () => Promise<Row[]>
  /** Shows them for a refused first page too, and says nothing more. */
  offlineWhenRefused?: boolean
}

/** A list that is fetched page by page. The latest request wins. */
export function usePagedList<Row>({ path, fields, prepare, offline, offlineWhenRefused }: Query<Row>) {
  const takeTurn = turns()
  let page = 0

  const list = reactive({
    rows: [] as Row[],
    refreshing: false,
    loading: false,
    finished: false,
    /** True after a page that did not come: the list doesn't end here. */
    failed: false,
    /** Counts the starts at page 1: each shows the list from its top. */
    starts: 0,

    /** Pull-down, a new search, the opening of the page: starts again at page 1. */
    async reload() {
      // A page that has just opened has nothing to pull down, and would stay blank.
      Object.assign(list, { refreshing: true, loading: !list.rows.length, failed: false, starts: list.starts + 1 })
      await fetchPage(1)
    },

    /** Asks anew for all pages that are shown, so that the list stays where it is. */
    async renew() {
      Object.assign(list, { refreshing: true, failed: false })
      await fetchPage(1, Math.max(page, 1))
    },

    /** Pull-up: appends the next page. */
    async more() {
      // A new first page is on its way and may leave nothing to append to.
      if (list.refreshing) return
      list.loading = true
      await fetchPage(page + 1)
    },
  })

  /** Not every server gives more than a page at a time. */
  async function ask(first: number, last: number): Promise<Answer<Page<Row>>> {
    const pages = Array.from({ length: last - first + 1 }, (_, index) => postAjax<Page<Row>>(path, { ...fields(), page: first + index, pageSize }))
    const answers = await Promise.all(pages)
    const rows = answers.flatMap(({ data }) => data?.rows ?? [])
    const total = Number(textOf(answers[0]!.data?.total))
    // Behind the first page, a server may refuse one that has gone with the row that somebody has dealt with.
    const hasGone = (page: number) => page > 1 && total <= (page - 1) * pageSize
    const trouble = answers.find((answer, index) => !answer.ok && !(answer.why === 'refused' && hasGone(first + index)))
    return trouble ?? { ok: true, data: { ...answers.at(-1)!.data, rows }, message: '' }
  }

  /** Fetches a page, or several from the first one on. */
  async function fetchPage(wanted: number, last = wanted) {
    const isLatest = takeTurn()
    const asked = ask(wanted, last)
    if (offline && !list.rows.length && (await isOverdue(asked))) void showMeanwhile(isLatest, offline)
    const answer = await asked
    if (!isLatest()) return
    let rows = list.rows as Row[]
    let finished = false
    if (answer.ok) {
      const received = answer.data?.rows ?? []
      const found = prepare ? await prepare(received) : received
      rows = wanted === 1 ? found : [...rows, ...found]
      const total = textOf(answer.data?.total)
      // Without a total, the list goes on until a page comes short.
      finished = total ? Number(total) <= last * pageSize : received.length < pageSize * (last - wanted + 1)
    } else {
      const isFirst = wanted === 1
      const unreachable = answer.why === 'failed'
      const refused = answer.why === 'refused'
      if ((unreachable || refused) && !offlineWhenRefused) toast(noNetwork)
      const copies = offline && isFirst && (unreachable || (refused && offlineWhenRefused)) ? await offline() : []
      // Where the device has nothing either, nobody knows whether the list is empty.
      if (copies.length) [rows, finished] = [copies, true]
    }
    if (!isLatest()) return
    // After a first page that did not come, the rows belong to the search before it: the next page is again the first.
    page = answer.ok ? last : wanted - 1
    Object.assign(list, { rows, finished, failed: !answer.ok && !finished, refreshing: false, loading: false })
  }

  async function showMeanwhile(isLatest: () => boolean, stored: () => Promise<Row[]>) {
    const rows = await stored()
    if (isLatest() && list.refreshing) Object.assign(list, { rows })
  }

  return list
}
