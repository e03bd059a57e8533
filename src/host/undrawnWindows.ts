import { createRenderer, defineComponent, h, provide, type RendererOptions } from 'vue'
import { frames, installPages, windowKey, type Frame } from './windows'

const { createApp } = createRenderer(new Proxy({}, { get: () => () => ({}) }) as RendererOptions)

const Window = defineComponent(({ frame }: { frame: Frame }) => {
  provide(windowKey, frame.window)
  return () => frame.component && h(frame.component, { key: frame.life, ...frame.props })
}, { props: ['frame'] })

/** For tests without a browser: the pages of all windows run, and nothing is drawn. */
export function runUndrawn(find: Parameters<typeof installPages>[0]) {
  installPages(find)
  createApp(() => frames.map((frame) => h(Window, { frame, key: frame.serial }))).mount({})
}
