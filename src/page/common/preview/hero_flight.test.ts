import { expect, test, vi } from 'vitest'
import { fly } from './hero_flight'

test('a picture flies from all of its thumbnail, corners too, to its own shape', () => {
  const animate = vi.fn<(frames: Keyframe[]) => void>()
  const element = { style: {}, animate } as unknown as HTMLElement
  const page = { width: 400, height: 800 }
  const thumbnail = { x: -150, y: 200, width: 100, height: 100, radius: 12 }
  const full = { x: 0, y: 0, width: 400, height: 200, radius: 0 }
  fly(element, { width: 400, height: 200 }, page, thumbnail, full)
  const frames = animate.mock.calls[0]?.[0] ?? []
  expect([frames[0], frames.at(-1)]).toEqual([
    // At half its size the picture is as high as the thumbnail, and 50 too wide on each side.
    { transform: 'translate(-150px, 200px) scale(0.5)', clipPath: 'inset(300px 100px round 24px)' },
    { transform: 'translate(0px, 0px) scale(1)', clipPath: 'inset(300px 0px round 0px)' },
  ])
})
