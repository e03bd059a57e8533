import { goBack } from './backKey'
import { frontWindow, useWindow } from './windows'

/** A phone's own way back begins nearer to the edge than this. */
const edge = 48

/** What a list listens to: a finger that crosses it to the right leads back, as the key does. */
export function useSwipeBack() {
  const page = useWindow()
  /** Where the finger came down, as long as it may be a swipe. */
  let start: { x: number; y: number; time: number } | undefined

  function touched({ type, touches, changedTouches, timeStamp: time }: TouchEvent) {
    const { clientX: x, clientY: y } = changedTouches[0]!
    if (type === 'touchstart') {
      // Two fingers enlarge a page, and one moves about in what they have enlarged.
      const mayBegin = touches.length === 1 && x > edge && visualViewport!.scale < 1.1
      start = mayBegin ? { x, y, time } : undefined
    }
    // Browsers may tell late of the touch before.
    if (!start || time < start.time) return
    // Up and down belongs to the list.
    if (Math.abs(y - start.y) > 30) start = undefined
    // A tab's list has no window of its own to close, and one that has closed is no longer in front.
    else if (type === 'touchend' && x - start.x > 80 && frontWindow() === page) goBack()
  }
  return { onTouchstartPassive: touched, onTouchmovePassive: touched, onTouchendPassive: touched }
}
