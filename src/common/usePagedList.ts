import { reactive } from 'vue'
import { toast } from '@/host/dialogs'
import { postAjax, type Fields } from './postAjax'

export const pageSize = 10

interface Query<Row> {
  path: string
  /** The list's own fields, read anew for every request. */
  fields: () => Fields
  /** The rows that the device holds, shown when the first page can't be fetched. */
  offline?: () => Promise<Row[]>
}

/** A list that is fetched page by page. The latest request wins; a late reply of an earlier one is dropped. */
export function usePagedList<Row>({ path, fields, offline }: Query<Row>) {
  let latest = 0
  let page = 0

  const list = reactive({
    rows: [] as Row[],
    total: 0,
    refreshing: false,
    loading: false,
    /** True until a first answer has come, so that an empty list can say that it is empty. */
    fresh: true,
    finished: false,

    /** Pull-down, a new search, the opening of the page: starts again at page 1. */
    async reload() {
      list.refreshing = true
      await fetchPage(1)
    },

    /** Pull-up: appends the next page. */
    async more() {
      list.loading = true
      await fetchPage(page + 1)
    },
  })

  async function fetchPage(wanted: number) {
    const request = ++latest
    const answer = await postAjax<{ rows?: Row[]; total?: number | string }>(path, { ...fields(), page: wanted, pageSize })
    if (request !== latest) return
    let { rows } = list as { rows: Row[] }
    if (answer.ok) {
      const found = answer.data?.rows ?? []
      list.total = Number(answer.data?.total ?? 0)
      list.finished = list.total === 0 || Math.ceil(list.total / pageSize) <= wanted
      rows = wanted === 1 ? found : [...rows, ...found]
      page = wanted
    } else {
      toast(answer.message)
      list.finished = true
      if (wanted === 1 && answer.why === 'failed' && offline) rows = await offline()
      if (request !== latest) return
    }
    Object.assign(list, { rows, refreshing: false, loading: false, fresh: false })
  }

  return list
}
