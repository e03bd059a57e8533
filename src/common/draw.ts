import { createApp, type VNode } from 'vue'

/** Draws something above the pages; returns what takes it away. */
export function draw(render: () => VNode) {
  const place = document.body.appendChild(document.createElement('div'))
  const app = createApp({ render })
  app.mount(place)
  return () => {
    app.unmount()
    place.remove()
  }
}
