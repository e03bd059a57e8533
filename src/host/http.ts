/** What came back: the status and, after a success, the JSON object of the body if it held one. */
export interface HttpReply {
  status: number
  body: Record<string, unknown> | undefined
}

/** When the last answer came, and when the latest wait that has run out began. */
let heard = 0
let unheard = 0

/** A phone in a machine room is connected, and yet nothing comes through. */
const isSilent = () => unheard > heard

/**
 * Tells whether an answer has stayed away for so long that the device should help itself.
 * Once a wait has run out the next ones take only a moment, until any answer comes.
 */
export async function isOverdue(answer: Promise<unknown>, time = 3000): Promise<boolean> {
  const asked = performance.now()
  const staysAway = (time: number) =>
    Promise.race([answer.then(() => false), new Promise<boolean>((resolve) => setTimeout(resolve, time, true))])
  if (isSilent() && (await staysAway(250)) && isSilent()) return true
  if (!(await staysAway(time))) return false
  unheard = asked
  return true
}

/** Fetches, however long it takes, but gives up when nothing has come for 20 seconds. */
export async function fetchPatiently(address: string, options: RequestInit): Promise<Response> {
  const stalled = new AbortController()
  let timer: ReturnType<typeof setTimeout> | undefined
  const goOn = () => {
    clearTimeout(timer)
    timer = setTimeout(() => stalled.abort(), 20_000)
  }
  goOn()
  const response = await fetch(address, { ...options, signal: stalled.signal })
  heard = performance.now()
  const watch = new TransformStream<Uint8Array<ArrayBuffer>, Uint8Array<ArrayBuffer>>({
    transform(part, rest) {
      goOn()
      rest.enqueue(part)
    },
    flush: () => clearTimeout(timer),
  })
  return new Response(response.body?.pipeThrough(watch), response)
}

/** Posts a body and reads a JSON object; throws when there is no connection, or no answer within `time`. */
export async function post(url: string, body: BodyInit, headers?: Record<string, string>, time?: number): Promise<HttpReply> {
  const answer = ask(url, { method: 'POST', body, headers })
  if (time && (await isOverdue(answer, time))) throw new Error('No answer in time')
  return answer
}

async function ask(url: string, options: RequestInit): Promise<HttpReply> {
  const response = await fetchPatiently(url, options)
  const text = await response.text()
  return { status: response.status, body: response.ok ? jsonObject(text) : undefined }
}

export function jsonObject(text: string): Record<string, unknown> | undefined {
  try {
    const value: unknown = JSON.parse(text)
    return value && typeof value === 'object' && !Array.isArray(value) ? (value as Record<string, unknown>) : undefined
  } catch {
    return undefined
  }
}
