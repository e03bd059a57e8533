// Keeps the app's files on the device. The build puts the version and the files in front of this text, those of the pack with type and size.
/* global files, version */
const cacheName = `app-${version}`
const addresses = new Set(files.map(([file]) => new URL(file, location.href).href))
const launchAddress = new URL('./', location.href).href
const configAddress = new URL('config.json', location.href).href
const assets = new URL('assets/', location.href).href

self.addEventListener('install', (event) => event.waitUntil(keepFiles()))
self.addEventListener('activate', (event) => event.waitUntil(takeOver()))
self.addEventListener('message', (event) => {
  if (event.data === 'take over') self.skipWaiting()
})
self.addEventListener('notificationclick', (event) => event.waitUntil(openMessage(event.notification)))
self.addEventListener('fetch', (event) => {
  const address = event.request.url.replace(/[?#].*/, '')
  if (event.request.method !== 'GET' || !(addresses.has(address) || address.startsWith(assets))) return
  if (address === configAddress && event.request.cache !== 'force-cache') event.respondWith(freshConfig())
  else if (event.request.mode === 'navigate') event.respondWith(openApp(event, address))
  else event.respondWith(keptFile(address))
})

/** Keeps every file of this version: those that name their content in their name from the version before or the launch, if they have them. */
async function keepFiles() {
  const cache = await caches.open(cacheName)
  const packed = (await caches.keys()).length === 1 ? await unpack() : new Map()
  await Promise.all(
    [...addresses].map(async (address) => {
      const named = address.startsWith(assets)
      const kept = packed.get(address) ?? (named && (await caches.match(address)))
      await cache.put(address, isFile(kept, address) ? kept : await fetchFile(address, named ? 'force-cache' : 'reload'))
    }),
  )
}

/** Where a file is missing, as in the middle of an upload, many servers send the launch page instead. */
const isFile = (response, address) => response?.ok && (address === launchAddress || !response.headers.get('Content-Type')?.startsWith('text/html'))

async function fetchFile(address, cache) {
  const response = await fetch(address, { cache })
  if (isFile(response, address)) return response
  // The browser may still have what was sent in its place.
  if (cache !== 'reload') return fetchFile(address, 'reload')
  throw new Error(`${address} is missing`)
}

/** On the first visit all but the launch's files come in one: browsers fetch only three at a time for a new worker. */
async function unpack() {
  const { body } = await fetch(`sw-${version}.bin`)
  const pack = await new Response(body.pipeThrough(new DecompressionStream('gzip'))).blob()
  let end = 0
  const unpacked = ([file, type, size]) => [new URL(file, location.href).href, new Response(pack.slice(end, (end += size), type))]
  return new Map(files.filter(([, type]) => type).map(unpacked))
}

async function takeOver() {
  for (const name of await caches.keys()) if (name.startsWith('app-') && name !== cacheName) await caches.delete(name)
  await self.clients.claim()
}

/** The files of an installed update come before this version's own; a newer version removes them. */
async function keptFile(address) {
  const installed = await caches.match(address, { cacheName: 'app-package' })
  return installed ?? (await caches.match(address, { cacheName })) ?? fetch(address)
}

/** Hands the message of a tapped notification to the app. */
async function openMessage(notification) {
  notification.close()
  const [window] = await self.clients.matchAll({ type: 'window' })
  if (!window) return self.clients.openWindow('./')
  window.postMessage({ tapped: notification.data })
  await window.focus()
}

/** True once the next version may take over: from then on the browser may leave this one's questions unanswered. */
let leaving = false

/** A new version waits until no window uses the old one's files; a start or reload of the only window lets it in. */
async function openApp({ clientId }, address) {
  const { waiting } = self.registration
  leaving ||= !!waiting && (await self.clients.matchAll()).every(({ id }) => id === clientId)
  if (!waiting || !leaving) return keptFile(address)
  waiting.postMessage('take over')
  return new Response('', { headers: { 'Content-Type': 'text/html', Refresh: '0' } })
}

/** The settings may change without a new version. */
async function freshConfig() {
  const cache = await caches.open(cacheName)
  const response = await fetch(configAddress, { cache: 'no-cache' }).catch(() => undefined)
  if (!isFile(response, configAddress)) return (await cache.match(configAddress)) ?? Response.error()
  await cache.put(configAddress, response.clone())
  return response
}
