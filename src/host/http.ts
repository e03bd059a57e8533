/** What came back: the status and, after a success, the JSON object of the body if it held one. */
export interface HttpReply {
  status: number
  body: Record<string, unknown> | undefined
}

/** Fetches, however long it takes, but gives up when nothing has come for `timeout` milliseconds. */
export async function fetchPatiently(address: string, options: RequestInit, timeout = 20_000): Promise<Response> {
  const stalled = new AbortController()
  let timer: ReturnType<typeof setTimeout> | undefined
  const goOn = () => {
    clearTimeout(timer)
    timer = setTimeout(() => stalled.abort(), timeout)
  }
  goOn()
  const response = await fetch(address, { ...options, signal: stalled.signal })
  const watch = new TransformStream<Uint8Array<ArrayBuffer>, Uint8Array<ArrayBuffer>>({
    transform(part, rest) {
      goOn()
      rest.enqueue(part)
    },
    flush: () => clearTimeout(timer),
  })
  return new Response(response.body?.pipeThrough(watch), response)
}

/** Posts a body and reads a JSON object; throws when there is no connection or the answer stays away. */
export async function post(url: string, body: BodyInit, headers?: Record<string, string>, timeout?: number): Promise<HttpReply> {
  const response = await fetchPatiently(url, { method: 'POST', body, headers }, timeout)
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
