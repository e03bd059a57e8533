import { shallowRef } from 'vue'
import { jsonObject } from '@/host/http'
import { appStorage } from '@/host/storage'
import { textOf } from '@/host/text'

/** A message as it is stored: when it was sent, the task that it is about, its text, type and read state. */
export interface Message {
  time: string
  id: string
  val: string
  type: string
  state: string
}

/** A user's messages by their ids. */
type Inbox = Map<string, Message>

const isNumbered = ([id]: [string, Message]) => /^(0|[1-9]\d*)$/.test(id)

/** Reads a stored inbox, the oldest message first: numbered ones by their number, then the others as they came. */
export function readInbox(text: string): Inbox {
  const entries = Object.entries(jsonObject(text) ?? {}) as [string, Message][]
  const numbered = entries.filter(isNumbered).sort(([a], [b]) => a.length - b.length || (a < b ? -1 : 1))
  return new Map([...numbered, ...entries.filter((entry) => !isNumbered(entry))])
}

const textOfAll = (entries: Iterable<[string, Message]>) => JSON.stringify(Object.fromEntries(entries))

/** Logins and interrupted records share the storage, which holds five times as much. */
const longest = 1_000_000

/** The inbox as it is stored. When it gets too long, the oldest messages that were read go, and after them the oldest. */
export function inboxText(inbox: Inbox, room = longest): string {
  const text = textOfAll(inbox)
  let excess = text.length - room
  if (excess <= 0) return text
  const kept = new Map(inbox)
  const isRead = ([, { state }]: [string, Message]) => state === '1'
  for (const entry of [...inbox].sort((a, b) => Number(isRead(b)) - Number(isRead(a)))) {
    if (excess <= 0) break
    kept.delete(entry[0])
    // Its text without one of the brackets: the other one stands for the comma.
    excess -= textOfAll([entry]).length - 1
  }
  return textOfAll(kept)
}

const inboxKey = (staffId: string) => `msg${staffId}`

/** Shortens everybody's inbox on this device, before somebody logs in. An earlier version of the app let them grow until nobody could. */
export function leaveRoom() {
  const inboxes = appStorage.keys().filter((key) => key.startsWith(inboxKey(''))).map((key) => [key, appStorage.get(key)] as const)
  let room = longest
  // Those of many people fill the storage together.
  while (inboxes.reduce((sum, [, text]) => sum + Math.min(text.length, room), 0) > 2 * longest) room *= 0.9
  for (const [key, text] of inboxes) if (text.length > room) appStorage.set(key, inboxText(readInbox(text), room))
}

export const unread = (inbox: Inbox) => [...inbox.values()].filter(({ state }) => state === '0').length

/** The id and the stored form of a pushed message; nothing when it has no id. */
export function pushedMessage(payload: Record<string, unknown>): [string, Message] | undefined {
  const { createDate, taskId, content, type, state } = payload
  const sendId = textOf(payload.sendId)
  if (!sendId) return
  return [sendId, { time: textOf(createDate), id: textOf(taskId), val: textOf(content), type: textOf(type), state: textOf(state) }]
}

/** A user's inbox on this device. Changes that the full storage has no room for show all the same, and wait until there is some. */
export function useInbox(staffId: string) {
  const key = inboxKey(staffId)
  const inbox = shallowRef(readInbox(appStorage.get(key)))
  let changes: ((inbox: Inbox) => void)[] = []
  let due = false
  let retry: ReturnType<typeof setTimeout> | undefined

  /** Changes the inbox as it is stored now, so that nothing that came in the meantime is lost. */
  function store() {
    due = false
    const changed = readInbox(appStorage.get(key))
    for (const change of changes) change(changed)
    const text = inboxText(changed)
    inbox.value = readInbox(text)
    clearTimeout(retry)
    try {
      appStorage.set(key, text)
      changes = []
    } catch {
      retry = setTimeout(store, 10_000)
    }
  }

  function change(edit: (inbox: Inbox) => void) {
    changes.push(edit)
    // Messages that have waited for the phone come together, and are stored together.
    if (!due) queueMicrotask(store)
    due = true
  }

  return { inbox, change }
}
