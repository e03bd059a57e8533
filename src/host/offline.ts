/** Keeps every file of the app on the device, so that it opens without a network after the first visit. */
export function installOffline() {
  // A full phone clears what no page has asked it to keep: drafts and downloaded tasks.
  void navigator.storage?.persist?.()
  if (!import.meta.env.PROD || !('serviceWorker' in navigator)) return
  navigator.serviceWorker.register('sw.js').catch((error: unknown) => console.warn('The app is not kept for offline use:', error))
}
