import { jsonObject } from './http'

/** A message that the server sent on its own, with the title for its notification. */
export interface Push {
  title: string
  payload: Record<string, unknown>
}

interface Receiver {
  /**
   * Opens the server's answer, which stays open and brings each message as a line of JSON.
   * It is opened again when it breaks, and given up when the server says 404: that one pushes nothing.
   */
  connect: (signal: AbortSignal) => Promise<Response>
  arrived: (push: Push) => void
  /** The user tapped the notification of this message. */
  tapped: (payload: Push['payload']) => void
}

const pause = 15_000

/** Receives pushed messages until the returned function is called. */
export function receivePushes({ connect, arrived, tapped }: Receiver) {
  const ended = new AbortController()
  const { signal } = ended
  void listen()
  navigator.serviceWorker?.addEventListener('message', ({ data }) => data?.tapped && tapped(data.tapped), { signal })

  async function listen() {
    while (!signal.aborted) {
      try {
        const response = await connect(signal)
        if (response.status === 404) return
        if (response.ok && response.body) await readLines(response.body, take)
      } catch (error) {
        if (!signal.aborted) console.warn('No pushed messages for now:', error)
      }
      await new Promise((resolve) => setTimeout(resolve, pause))
    }
  }

  /** A line that holds no message is passed over, so that the next ones still arrive. */
  function take(line: string) {
    const push = jsonObject(line) as Partial<Push> | undefined
    if (push?.payload) arrived({ title: push.title ?? '', payload: push.payload })
  }

  return () => {
    ended.abort()
    void clearNotifications()
  }
}

async function readLines(body: ReadableStream<Uint8Array<ArrayBuffer>>, take: (line: string) => void) {
  const reader = body.pipeThrough(new TextDecoderStream()).getReader()
  let rest = ''
  for (let part = await reader.read(); !part.done; part = await reader.read()) {
    const lines = (rest + part.value).split('\n')
    rest = lines.pop()!
    lines.forEach(take)
  }
}

const registration = () => navigator.serviceWorker?.getRegistration()

let asked: Promise<unknown> | undefined

/** Asks whether messages may show as notifications. Several browsers take the question only from a tap; once is enough until the next start. */
export function askToNotify() {
  if (globalThis.Notification?.permission === 'default') asked ??= Notification.requestPermission()
}

/** Shows the message as a notification, where the user allows it. */
export async function notify({ title, payload }: Push, body: string) {
  await asked
  if (globalThis.Notification?.permission === 'granted') await (await registration())?.showNotification(title, { body, data: payload })
}

async function clearNotifications() {
  for (const notification of (await (await registration())?.getNotifications()) ?? []) notification.close()
}
