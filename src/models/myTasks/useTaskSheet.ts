import { reactive } from 'vue'
import { noNetwork, postAjax, type Fields } from '@/common/postAjax'
import { session } from '@/common/session'
import { turns } from '@/common/turns'
import { askBeforeLeaving } from '@/host/askBeforeLeaving'
import { toast, waiting } from '@/host/dialogs'
import { isOverdue } from '@/host/http'
import { textOf } from '@/host/text'
import type { AppWindow } from '@/host/windows'
import { renewCopies } from './downloads'
import { liftOf, storedLiftOf, type Lift } from './lifts'
import type { TaskSheet } from './sheets'
import { storedLifts, storedTask, taskPath, type ServerTask } from './taskCopies'
import { editedFields, taskTexts, type Task } from './taskFields'

/** A task with its lifts, from the server or, without a network, from the device. */
export function useTaskSheet(kind: TaskSheet, page: AppWindow) {
  const tinfoId = page.param('tinfoId')
  const key: Fields = { tinfoId, ...(kind.namesStaff && { staffId: session('staffIdVq') }) }
  const [taskTurn, liftsTurn] = [turns(), turns()]
  /** The texts are those of the device. */
  let copied = false
  /** The lifts are the server's, and those that were asked for last. */
  let current = false
  /** They have come since the device's copies were renewed. */
  let isNewer = false
  /** Settles with the latest renewal: true once the whole task has been renewed. */
  let renewal = Promise.resolve(false)

  const sheet = reactive({
    task: { tinfoId } as Task,
    /** Nothing can be saved before: the empty fields would replace what the server holds. */
    loaded: false,
    /** The task's texts stand, or did not come. What lies below them shows from then on, so that no text moves a button. */
    settled: false,
    /** Absent until they have come from the server or the device. */
    lifts: undefined as Lift[] | undefined,
    /** The lifts are those of the device. */
    stored: false,
    loading: true,
    /** Whether lifts with a conclusion are listed too. */
    all: false,

    load() {
      sheet.loading = true
      void loadTask()
      if (kind.lifts !== 'with the task') void loadLifts()
    },

    /** Brings what the device holds of the task up to date: all of it once, or anew after a change here, and on each way back from a record the lifts alone. */
    renewCopies() {
      if (!kind.copies || !isNewer) return
      isNewer = false
      renewal = renewal.then(async (whole) => (await renewCopies(tinfoId, kind.copies === 'supervision', !whole)) || whole)
    },

    toggleAll() {
      sheet.all = !sheet.all
      current = false
      if (kind.lifts === 'open') {
        void loadLifts()
        // The head counts what the cards show.
        void loadTask()
      }
      if (sheet.stored) void showStoredLifts()
    },

    /** A lift as a later answer tells it. Its card follows, but not a copy of the device, which reads some codes otherwise. */
    renewed(lift: Lift, task?: ServerTask | null): Lift {
      const row = task && rowsOf(task).find(({ sinfoId }) => textOf(sinfoId) === lift.sinfoId)
      if (!row) return lift
      return sheet.stored ? liftOf(row) : Object.assign(lift, liftOf(row))
    },

    /** Saves what "修改" may change. */
    async save() {
      if (!kind.edits) return
      const answer = await waiting(async () => {
        // The office may have corrected the task since the device took its copy.
        const fresh = copied ? await loadTask() : undefined
        return fresh?.ok === false ? fresh : postAjax('/hqlx/mobvrmo/VqMtaskInfo/updateVqMobMtaskInfo', { tinfoId, ...edited() })
      })
      if (answer.ok) {
        saved = edited()
        // The device's copy of the texts has to follow.
        renewal = renewal.then(() => false)
        toast('任务单修改成功!')
      } else if (answer.why === 'refused') toast((kind.edits === 'texts and dates' && answer.message) || noNetwork)
      else toast(answer.message)
    },
  })

  const rowsOf = (task: ServerTask) => (kind.repeated ? task.vqStaskRepeatList : task.vqStaskInfoList) ?? []

  const edited = (): Task => (kind.edits ? editedFields(sheet.task, kind.edits) : {})
  let saved = edited()
  const unsaved = () => Object.entries(edited()).filter(([name, text]) => text !== saved[name])
  askBeforeLeaving(page, () => unsaved().length > 0, '任务单的修改尚未保存，确定返回吗？')

  /** Asks for the task. What the device holds shows after a while, until the server answers. */
  async function fetchTask(fields: Fields, showStored: () => Promise<void>) {
    const asked = postAjax<ServerTask | null>(taskPath, { ...key, ...fields })
    if (kind.copies && (await isOverdue(asked))) void showStored()
    return asked
  }

  const withLifts = kind.lifts === 'with the task'

  async function loadTask() {
    const isLatest = taskTurn()
    // The sheets that only show are opened without a state.
    const answer = await fetchTask({ tastState: page.param('tastState') || 2 }, () => showStored(false))
    if (!isLatest()) return answer
    if (answer.data) {
      copied = false
      showTask(answer.data, true)
      if (withLifts) showLifts(answer.data)
    } else if (!answer.ok && answer.why === 'failed') {
      if (kind.copies) await showStored(true)
      else toast(noNetwork)
    }
    sheet.settled = true
    if (withLifts) sheet.loading = false
    return answer
  }

  /** Shows a task as it is now, with what has been typed and not saved. */
  function showTask(task: ServerTask, loaded: boolean) {
    const typed = Object.fromEntries(unsaved())
    Object.assign(sheet, { task: { ...taskTexts(task), tinfoId }, loaded, settled: true })
    saved = edited()
    Object.assign(sheet.task, typed)
  }

  async function showStored(loaded: boolean) {
    const task = await storedTask(tinfoId)
    if (task && !sheet.loaded) {
      copied = true
      showTask(task, loaded)
    }
    if (withLifts) await showStoredLifts()
  }

  async function loadLifts() {
    const isLatest = liftsTurn()
    sheet.loading = true
    const answer = await fetchTask({ testResult: kind.lifts === 'all' || sheet.all ? 1 : '' }, showStoredLifts)
    if (!isLatest()) return
    sheet.loading = false
    if (answer.ok) return showLifts(answer.data ?? {})
    if (answer.why !== 'stopped') toast(noNetwork)
    if (answer.why === 'failed' && kind.copies) await showStoredLifts()
  }

  function showLifts(task: ServerTask) {
    current = true
    isNewer = true
    Object.assign(sheet, { lifts: rowsOf(task).map(liftOf), stored: false })
  }

  async function showStoredLifts() {
    const rows = await storedLifts(tinfoId)
    if (current || (sheet.loading && !rows.length)) return
    const lifts = rows.map(storedLiftOf).filter((lift) => sheet.all || !lift.testResult)
    // A task without any lift on the device has never been there.
    Object.assign(sheet, { lifts: rows.length ? lifts : undefined, stored: true })
  }

  return sheet
}
