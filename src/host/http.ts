/** What came back: the status and, after a success, the JSON object of the body if it held one. */
export interface HttpReply {
  status: number
  body: Record<string, unknown> | undefined
}

export interface HttpOptions {
  headers?: Record<string, string>
  /** Milliseconds after which the request is given up. */
  timeout?: number
}

/** Posts a body and reads a JSON object; throws when there is no connection or no answer in time. */
export async function post(url: string, body: BodyInit, { headers, timeout }: HttpOptions = {}): Promise<HttpReply> {
  const response = await fetch(url, {
    method: 'POST',
    body,
    headers,
    signal: timeout ? AbortSignal.timeout(timeout) : undefined,
  })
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
