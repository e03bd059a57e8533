/** Keeps every file of the app on the device, so that it opens without a network after the first visit. */
export function installOffline() {
  if (!import.meta.env.PROD || !('serviceWorker' in navigator)) return
  navigator.serviceWorker.register('sw.js').catch((error: unknown) => console.warn('The app is not kept for offline use:', error))
}
