import { effect, signal, untracked } from '@preact/signals'
import { useLayoutEffect, useState } from 'preact/hooks'

/**
 * What a view shows of a state that changes hundreds of times a second: the newest, once a frame. The state itself
 * never waits, since a hidden window gets no frames. It's the same state for as long as the view lives.
 *
 *   const rows = useEachFrame(() => room.feed.rows)
 */
export function useEachFrame<T>(read: () => T): T {
  const [shown] = useState(() => signal(untracked(read)))
  useLayoutEffect(() => {
    let frame = 0
    const stop = effect(() => {
      read()
      frame ||= requestAnimationFrame(() => {
        frame = 0
        shown.value = read()
      })
    })
    return () => {
      stop()
      cancelAnimationFrame(frame)
    }
  }, [])
  return shown.value
}
