/*
 * Collects a request's body up to a limit and turns it into flat text fields, choosing the reading
 * by content type. Anything neither multipart nor JSON is read as a URL-encoded form.
 */
import type { IncomingMessage } from 'node:http'
import type { Fields } from './operation.ts'

const largest = 20 * 1024 * 1024

export async function readBody(request: IncomingMessage): Promise<Buffer> {
  const chunks: Buffer[] = []
  let size = 0
  for await (const chunk of request as AsyncIterable<Buffer>) {
    size += chunk.length
    // Tested before the chunk is kept, so memory holds no more than the limit; exactly 20 MiB
    // still passes.
    if (size > largest) throw new Error('The request is too large')
    chunks.push(chunk)
  }
  return Buffer.concat(chunks)
}

/**
 * Nested values become JSON text: [1,2] gives '[1,2]', and null gives ''.
 */
const plain = (value: unknown) => (value === null || value === undefined ? '' : typeof value === 'object' ? JSON.stringify(value) : String(value))

/** The fields of a request, whether they came as a form, as JSON or with an upload. */
export async function readFields(body: Buffer, type = ''): Promise<{ fields: Fields; upload?: Buffer }> {
  if (type.startsWith('multipart/form-data')) {
    const form = await new Response(new Uint8Array(body), { headers: { 'Content-Type': type } }).formData()
    const fields: Fields = {}
    let upload: Buffer | undefined
    // A repeated name keeps its last value, and of several files only the last remains.
    for (const [name, value] of form) {
      if (typeof value === 'string') fields[name] = value
      else upload = Buffer.from(await value.arrayBuffer())
    }
    return { fields, upload }
  }
  if (type.startsWith('application/json')) {
    const values = Object.entries(JSON.parse(body.toString() || '{}') as Record<string, unknown>)
    return { fields: Object.fromEntries(values.map(([name, value]) => [name, plain(value)])) }
  }
  return { fields: Object.fromEntries(new URLSearchParams(body.toString())) }
}
