import { allowMultipleToast, showDialog, showToast, type DialogOptions } from 'vant'
import { computed, reactive, shallowReactive } from 'vue'
import { keepFocus } from './focus'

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

/** Settles with the dialog, true for its confirming button. The back key closes a dialog without a word of its own. */
function answered(dialog: Promise<unknown>): Promise<boolean> {
  const giveBack = keepFocus()
  return new Promise((resolve) => {
    const dismissed = () => resolve(false)
    addEventListener('popstate', dismissed, { once: true })
    void dialog.then(() => resolve(true), dismissed).finally(() => {
      removeEventListener('popstate', dismissed)
      giveBack()
    })
  })
}

let lastAnswer: Promise<unknown> = Promise.resolve()

/** Shows one dialog after the other: there is a single one, and the next would take the place of a question that waits for its answer. */
function ask(options: DialogOptions): Promise<boolean> {
  const answer = lastAnswer.then(() => answered(showDialog(options)))
  // It closes first, so that an impatient finger doesn't answer what it hasn't read.
  lastAnswer = answer.then(() => new Promise((resolve) => setTimeout(resolve, 300)))
  return answer
}

export async function alertDialog(text: string, title = '') {
  await ask({ title, message: text, confirmButtonText: '确定' })
}

/** Asks a question; dismissing it counts as the first, the declining button. */
export function confirmDialog(text: string, title: string, [no, yes]: [string, string]): Promise<boolean> {
  return ask({ title, message: text, showCancelButton: true, cancelButtonText: no, confirmButtonText: yes })
}

/** Asks before entries are lost. The answer that keeps them stands out, and is what a dismissal means. */
export function mayLose(text: string, action: string): Promise<boolean> {
  return ask({ title: '提示', message: text, showCancelButton: true, cancelButtonText: '继续填写', confirmButtonText: action, className: 'keeps-entries' })
}

interface Job {
  text: string
  /** Not shown for now: the job waits for a login, which the dialog would cover. */
  rests: boolean
}

const jobs: Job[] = shallowReactive([])

/** The texts of the jobs that the user waits for now; the waiting dialog shows while there is one. */
export const waitingFor = computed(() => jobs.filter(({ rests }) => !rests).map(({ text }) => text))

/** Shows the waiting dialog around the work and closes it however the work ends. */
export async function waiting<T>(work: () => Promise<T>, text = ''): Promise<T> {
  const job = reactive({ text, rests: false })
  jobs.push(job)
  try {
    return await work()
  } finally {
    jobs.splice(jobs.indexOf(job), 1)
  }
}

/** Closes the waiting dialog while the person has something to do first; the returned function shows it again for the jobs that are left. */
export function restWaiting(): () => void {
  const resting = [...jobs]
  for (const job of resting) job.rests = true
  return () => resting.forEach((job) => (job.rests = false))
}
