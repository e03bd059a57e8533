// Keeps the app's files on the device. The build puts the list of files and the version in front of this text.
/* global files, version */
const cacheName = `app-${version}`
const addresses = new Set(files.map((file) => new URL(file, location.href).href))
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

/** Keeps every file of this version. One that names its content in its name is taken from the version before or the launch, if they have it. */
async function keepFiles() {
  const cache = await caches.open(cacheName)
  await Promise.all(
    [...addresses].map(async (address) => {
      const named = address.startsWith(assets)
      const kept = named && (await caches.match(address))
      if (kept) return cache.put(address, kept)
      await cache.add(new Request(address, { cache: named ? 'force-cache' : 'reload' }))
    }),
  )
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
  if (!response?.ok) return (await cache.match(configAddress)) ?? Response.error()
  await cache.put(configAddress, response.clone())
  return response
}
