import { readFile } from 'node:fs/promises'
import type { ServerResponse } from 'node:http'
import { extname, resolve, sep } from 'node:path'
import { gzipSync } from 'node:zlib'

const types: Record<string, string> = {
  '.html': 'text/html; charset=utf-8',
  '.js': 'text/javascript; charset=utf-8',
  '.css': 'text/css; charset=utf-8',
  '.json': 'application/json; charset=utf-8',
  '.webmanifest': 'application/manifest+json',
  '.wasm': 'application/wasm',
  '.svg': 'image/svg+xml',
  '.png': 'image/png',
  '.txt': 'text/plain; charset=utf-8',
}

/** What an administrator is told to let the app's pages do. */
const policy = "default-src 'self'; script-src 'self' 'wasm-unsafe-eval'; font-src 'self' data:; img-src 'self' data: blob:; connect-src 'self'; frame-ancestors 'none'"

/** Only the names that a build stamps with their content may be kept without asking again. */
const stamped = /^\/assets\//

/** Sends an answer, compressed as a web server would: all but pictures and what is packed already. */
export function send(response: ServerResponse, body: Buffer | string, headers: Record<string, string>, status = 200) {
  const compressed = /text|script|json|svg|wasm/.test(headers['Content-Type']!) && /gzip/.test(String(response.req.headers['accept-encoding']))
  response.writeHead(status, { ...headers, ...(compressed && { 'Content-Encoding': 'gzip', Vary: 'Accept-Encoding' }) })
  response.end(compressed ? gzipSync(body) : body)
}

export const sendFile = (response: ServerResponse, path: string, bytes: Buffer | string) =>
  send(response, bytes, {
    'Content-Type': types[extname(path)] ?? 'application/octet-stream',
    'Cache-Control': stamped.test(path) ? 'public, max-age=31536000, immutable' : 'no-cache',
    'X-Content-Type-Options': 'nosniff',
    'Content-Security-Policy': policy,
  })

/** Sends a file of the built app. A path that leads out of its folder is not found. */
export async function sendApp(response: ServerResponse, dist: string, path: string) {
  const root = resolve(dist)
  const wanted = path.endsWith('/') ? `${path}index.html` : path
  const file = resolve(root, `.${wanted}`)
  const bytes = file.startsWith(root + sep) ? await readFile(file).catch(() => undefined) : undefined
  if (bytes) sendFile(response, wanted, bytes)
  else response.writeHead(404, { 'Content-Type': types['.txt'] }).end('没有这个文件')
}
