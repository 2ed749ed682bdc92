import type { PictureSize } from '../../../platform/image_edit/picture_edit'
import type { Point } from './pose'

/** A part of the screen that a picture fills: its middle, counted from the page's, its size and its corners. */
export interface Place extends Point, PictureSize {
  readonly radius: number
}

export const flightMs = 280
const steps = 16

/**
 * Moves a picture that lies in the middle of its page from one place to another. On its way it covers the place that
 * it has come to, with corners in between those of both.
 */
export function fly(
  element: HTMLElement,
  atRest: PictureSize,
  page: PictureSize,
  from: Place,
  to: Place,
): Animation {
  const frames = Array.from({ length: steps + 1 }, (_, step) => {
    const at = (name: keyof Place) => from[name] + ((to[name] - from[name]) * step) / steps
    const scale = Math.max(at('width') / atRest.width, at('height') / atRest.height)
    const aside = (page.width - at('width') / scale) / 2
    const above = (page.height - at('height') / scale) / 2
    return {
      transform: `translate(${at('x')}px, ${at('y')}px) scale(${scale})`,
      clipPath: `inset(${above}px ${aside}px round ${at('radius') / scale}px)`,
    }
  })
  element.style.willChange = 'transform, clip-path'
  return element.animate(frames, {
    duration: flightMs,
    easing: 'cubic-bezier(0.4, 0, 0.2, 1)',
    fill: 'forwards',
  })
}
