import { inject, markRaw, shallowReactive, watch, type Component, type InjectionKey } from 'vue'
import { textOf } from './text'

export type Params = Record<string, unknown>
type Animation = 'slide' | 'fade' | 'none'

/** What a window shows: a component, and the props that make it this page. */
export interface Page {
  component: Component
  props?: Record<string, unknown>
}
export type Pages = Record<string, Page>

type Listener = (detail: Record<string, unknown>) => void

export interface AppWindow {
  readonly id: string
  /** Where its page stands: `models/` and the path of the file. */
  readonly address: string
  readonly params: Params
  /** A parameter as text; absent, null and the text "undefined" are all ''. */
  param(name: string): string
  reload(): void
  close(): void
  show(animation?: Animation): void
  hide(): void
  send(event: string, detail?: Record<string, unknown>): void
  on(event: string, listener: Listener): void
  /** Replaces what the back key does here; the default closes the window. */
  onBack(action: () => void): void
  /** Tells when the page holds entries that would be lost with it. Such a window keeps its place, and nothing closes it unasked. */
  keepWhile(unsaved: () => boolean): void
  /** Replaces what a reload does here; the default makes the page anew. */
  onReload(action: () => void): void
  /** Asks for a screen on its side while this window is in front; the other pages stand upright. */
  landscape(): void
}

/** The state behind a window, for the component that draws the stack. */
export interface Frame {
  window: AppWindow
  parent: string | undefined
  component: Component | undefined
  props: Record<string, unknown>
  /** Why there is no component: no such page, or its file did not come. */
  trouble: 'missing' | 'failed' | undefined
  visible: boolean
  /** Stays in front of all others until it closes. */
  first: boolean
  animation: Animation
  landscape: boolean
  backAction: (() => void) | undefined
  /** Each part of the page that holds entries tells by itself. */
  unsaved: (() => boolean)[]
  reloadAction: (() => void) | undefined
  listeners: [event: string, listener: Listener][]
  /** Counts the reloads: a new value makes the component anew. */
  life: number
  /** The order of opening, in which windows stand in the document whichever is in front. */
  readonly serial: number
}

interface OpenOptions {
  /** What others find the window by, where this isn't the file name of its page. */
  id?: string
  animation?: Animation
  /** Shows the page as a part of this window, below its tab bar. */
  parent?: string
  hidden?: boolean
  /** Others wait for what a person does there: whatever opens or comes to the front meanwhile lies below it. */
  first?: boolean
}

export const windowKey: InjectionKey<AppWindow> = Symbol('window')

/** All open windows, the front one last. */
export const frames: Frame[] = shallowReactive([])

type FindPage = (address: string, params: Params) => Promise<Page | undefined>

let findPage: FindPage = async () => undefined
let opened = 0

export function installPages(find: FindPage) {
  findPage = find
}

const fileName = (address: string) => address.slice(address.lastIndexOf('/') + 1)
const frameOf = (id: string) => frames.find((frame) => frame.window.id === id)

export const findWindow = (id: string): AppWindow | undefined => frameOf(id)?.window

export const frontFrame = () => frames.findLast((frame) => frame.visible && !frame.parent)

export const frontWindow = () => frontFrame()?.window

const isUnsaved = ({ unsaved }: Frame) => unsaved.some((tells) => tells())

export const hasClosed = (page: AppWindow) => !frames.some(({ window }) => window === page)

/**
 * Whether a page, or the app itself, may show a question or a waiting dialog above the windows. One that has closed has
 * nothing to show, and while others wait for a login nothing but its own covers it.
 */
export function mayCover(page?: AppWindow): boolean {
  if (page && hasClosed(page)) return false
  const first = frames.findLast((frame) => frame.first)
  return !first || first.window === page
}

/** A window with entries that would be lost with it. */
export const unsavedWindow = () => frames.findLast((frame) => isUnsaved(frame))?.window

const comesBack = (frame: Frame, address: string, params: Params) =>
  isUnsaved(frame) || (frame.window.address === address && JSON.stringify(frame.window.params) === JSON.stringify(params))

/**
 * Opens a page as a window. An id that is open comes to the front as it is, with the parameters it had;
 * only a page that is asked to show something else, and would lose nothing, starts anew.
 */
export function openWindow(address: string, params: Params = {}, options: OpenOptions = {}): AppWindow {
  const { id = fileName(address) } = options
  const open = frameOf(id)
  if (open && comesBack(open, address, params)) {
    open.window.show()
    return open.window
  }
  open?.window.close()
  const frame = makeFrame(id, address, params, options)
  putInFront(frame)
  void load(frame)
  return frame.window
}

function putInFront(frame: Frame) {
  const place = frame.first ? -1 : frames.findIndex(({ first }) => first)
  frames.splice(place < 0 ? frames.length : place, 0, frame)
}

async function load(frame: Frame) {
  frame.trouble = undefined
  // Over a weak signal a file's answer may never come. One that comes after all still shows.
  const patience = setTimeout(() => (frame.trouble = 'failed'), 20_000)
  try {
    const page = await findPage(frame.window.address, frame.window.params)
    if (page) Object.assign(frame, { props: page.props ?? {}, component: markRaw(page.component) })
    else frame.trouble = 'missing'
  } catch (error) {
    console.error(error)
    frame.trouble = 'failed'
  } finally {
    clearTimeout(patience)
  }
}

/** Drops what a page has made of its window: its tab pages, its actions, its listeners. */
function forget(frame: Frame) {
  for (const child of frames.filter(({ parent }) => parent === frame.window.id)) child.window.close()
  frame.backAction = undefined
  frame.unsaved = []
  frame.listeners = []
}

/** A window that has closed touches nothing any more, not even the next one with its id: an answer may come late. */
function makeFrame(id: string, address: string, params: Params, { parent, hidden = false, first = false, animation = 'slide' }: OpenOptions): Frame {
  const isOpen = () => frames.includes(frame)
  // Raw, so that a window which a record holds is still the same one.
  const window: AppWindow = markRaw({
    id,
    address,
    params,
    param: (name) => textOf(params[name]),
    reload() {
      if (!isOpen()) return
      if (frame.reloadAction) return frame.reloadAction()
      forget(frame)
      frame.life += 1
      if (!frame.component) void load(frame)
    },
    close() {
      if (!isOpen()) return
      forget(frame)
      frames.splice(frames.indexOf(frame), 1)
    },
    show(animation) {
      if (!isOpen()) return
      if (animation) frame.animation = animation
      frame.visible = true
      if (!parent && frames.at(-1) !== frame) {
        frames.splice(frames.indexOf(frame), 1)
        putInFront(frame)
      }
    },
    hide: () => void (frame.visible = false),
    send(event, detail = {}) {
      for (const [heard, listener] of frame.listeners) if (heard === event) listener(detail)
    },
    on: (event, listener) => void frame.listeners.push([event, listener]),
    onBack: (action) => void (frame.backAction = action),
    keepWhile: (unsaved) => void frame.unsaved.push(unsaved),
    onReload: (action) => void (frame.reloadAction = action),
    landscape: () => void (frame.landscape = true),
  })
  const frame: Frame = shallowReactive({
    window,
    parent,
    component: undefined,
    props: {},
    trouble: undefined,
    visible: !hidden,
    first,
    animation,
    landscape: false,
    backAction: undefined,
    unsaved: [],
    reloadAction: undefined,
    listeners: [],
    life: 0,
    serial: ++opened,
  })
  return frame
}

/** Settles once the window has closed. */
export const closed = (window: AppWindow) =>
  new Promise<void>((resolve) => {
    const stop = watch(() => frames.some((frame) => frame.window === window), () => {
      stop()
      resolve()
    })
  })

/** The window that the calling component is drawn in. */
export function useWindow(): AppWindow {
  const window = inject(windowKey)
  if (!window) throw new Error('useWindow: not inside a window')
  return window
}

/** Turns the screen as the page in front asks, where the browser allows it. */
export function turnScreen() {
  const front = frontFrame()
  // A page that is still on its way has asked for nothing yet.
  if (!front?.component) return
  const screenOrientation = globalThis.screen?.orientation as (ScreenOrientation & { lock?: (to: string) => Promise<void> }) | undefined
  screenOrientation?.lock?.(front.landscape ? 'landscape' : 'portrait').catch(() => undefined)
}
