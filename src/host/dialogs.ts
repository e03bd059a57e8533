import { allowMultipleToast, showToast, type DialogProps } from 'vant'
import { computed, ref, shallowReactive } from 'vue'
import { hasClosed, mayCover, type AppWindow } from './windows'

// Each message is an element of its own: one that comes a second time shows anew, and screen readers say it again.
allowMultipleToast()

/** The message that stands, and those that wait for it. */
const toasts: string[] = []
let standing: { close(): void } | undefined
let nextToast: ReturnType<typeof setTimeout> | undefined

/** A short message. An empty text shows nothing, so a result's message can be passed as it is. */
export function toast(text: string) {
  if (!text || toasts.indexOf(text) > 0) return
  if (!toasts.length || toasts[0] === text) toastAtOnce(text)
  else toasts.push(text)
}

/** The same for what a tap has asked to be told: it takes the place of the message that stands, which an earlier tap may have asked for. */
export function toastAtOnce(text: string) {
  toasts[0] = text
  showNextToast()
}

/** Each message stays for a second before the next one takes its place. */
function showNextToast() {
  standing?.close()
  // Screen readers say an alert at once.
  const message = { message: toasts[0], wordBreak: 'break-all', role: 'alert' } as const
  standing = showToast(message)
  clearTimeout(nextToast)
  nextToast = setTimeout(() => {
    toasts.shift()
    if (toasts.length) showNextToast()
  }, 1000)
}

interface Question {
  /** `onCancel` tells the declining button from a dismissal. */
  text: Partial<DialogProps> & { onCancel?: () => void }
  /** Who asks; the app itself without one. */
  page: AppWindow | undefined
  answer: (yes: boolean) => void
}

const questions: Question[] = shallowReactive([])

/** One closes before the next one shows, so that an impatient finger doesn't answer what it hasn't read. */
const closing = ref(false)

/** The question that shows now. */
export const question = computed(() => (closing.value ? undefined : questions.find(({ page }) => mayCover(page))))

/** Settles with the answer, true for the confirming button. The page that asks gets none once it has closed, and goes on with nothing. */
export function ask(text: Question['text'], page?: AppWindow): Promise<boolean> {
  return new Promise((resolve) => {
    const question: Question = {
      text,
      page,
      answer(yes) {
        // A dialog tells its answer, and then that it closes.
        if (!questions.includes(question)) return
        questions.splice(questions.indexOf(question), 1)
        closing.value = true
        setTimeout(() => (closing.value = false), 300)
        resolve(yes)
      },
    }
    questions.push(question)
  })
}

export async function alertDialog(text: string, title = '', page?: AppWindow) {
  await ask({ title, message: text, confirmButtonText: '确定' }, page)
}

/** Asks a question; dismissing it counts as the first, the declining button. */
export function confirmDialog(text: string, title: string, [no, yes]: [string, string], page: AppWindow | undefined): Promise<boolean> {
  return ask({ title, message: text, showCancelButton: true, cancelButtonText: no, confirmButtonText: yes }, page)
}

/** Asks before entries are lost. The answer that keeps them stands out, and is what a dismissal means. */
export function mayLose(text: string, action: string, page: AppWindow | undefined): Promise<boolean> {
  return ask({ title: '提示', message: text, showCancelButton: true, cancelButtonText: '继续填写', confirmButtonText: action, className: 'keeps-entries' }, page)
}

interface Job {
  text?: string
  /** Whose work it is: once that has closed, it goes on with nothing. */
  page?: AppWindow
}

const jobs: Job[] = shallowReactive([])

/** The texts of the jobs that the user waits for now; the waiting dialog shows while there is one. */
export const waitingFor = computed(() => jobs.filter(({ page }) => mayCover(page)).map(({ text = '' }) => text))

/** Shows the waiting dialog around the work and closes it however the work ends. */
export async function waiting<T>(work: () => Promise<T>, job: Job = {}): Promise<T> {
  jobs.push(job)
  try {
    return await work()
  } finally {
    jobs.splice(jobs.indexOf(job), 1)
    if (job.page && hasClosed(job.page)) await new Promise(() => undefined)
  }
}
