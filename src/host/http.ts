/** What came back: the status and, after a success, the JSON object of the body if it held one. */
export interface HttpReply {
  status: number
  body: Record<string, unknown> | undefined
}

/**
 * Posts a body and reads a JSON object; throws when there is no connection or no answer in time.
 * Where the signal is weak, nobody may wait for ever.
 */
export async function post(url: string, body: BodyInit, headers?: Record<string, string>, timeout = 20_000): Promise<HttpReply> {
  const response = await fetch(url, { method: 'POST', body, headers, signal: AbortSignal.timeout(timeout) })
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
