import { glide } from './glide'

/** Brings a list back to where it begins, from however far: its top, or the end of a reversed one. A touch stops it. */
export function scrollToStart(list: HTMLElement | null, durationMs = 300): void {
  if (!list || list.scrollTop === 0) return
  // The long way would only be a blur, and draw everything that it passes.
  const most = 2 * list.clientHeight
  const from = Math.max(-most, Math.min(list.scrollTop, most))
  glide(list, durationMs, (left) => {
    list.scrollTop = from * left
  })
}
