import { test } from 'vitest'
import { useEffectSamples } from './support/effect_samples'

const openSamples = useEffectSamples()

declare global {
  interface Window {
    drawn: number
  }
}

const countDrawnFrames = () => {
  window.drawn = 0
  window.VideoFrame = new Proxy(window.VideoFrame, {
    construct(Frame, words) {
      window.drawn++
      return Reflect.construct(Frame, words)
    },
  })
  const count = (element: HTMLVideoElement) =>
    element.requestVideoFrameCallback(() => {
      window.drawn++
      count(element)
    })
  new MutationObserver(() => {
    const video = document.querySelector<HTMLVideoElement>('[data-key=effect] video:not([data-counted])')
    if (!video) return
    video.dataset.counted = ''
    count(video)
  }).observe(document.body, { childList: true, subtree: true })
}

test('a full-screen video with transparency goes on over a busy page', async () => {
  const { page, play } = await openSamples(countDrawnFrames)
  /** Frames a second, from the first frame on. The clip has sixty. */
  const measure = async (name: string) => {
    await play(name)
    await page.waitForFunction(() => window.drawn > 0)
    const [frames, screens, seconds] = await page.evaluate(async () => {
      const [drawn, start] = [window.drawn, performance.now()]
      let screens = 0
      const count = () => {
        screens++
        if (performance.now() < start + 2000) requestAnimationFrame(count)
      }
      requestAnimationFrame(count)
      await new Promise((done) => setTimeout(done, 2000))
      return [window.drawn - drawn, screens, (performance.now() - start) / 1000] as const
    })
    await play('')
    await page.evaluate(() => {
      window.drawn = 0
    })
    return { clip: Math.round(frames / seconds), screen: Math.round(screens / seconds) }
  }
  // The first run starts decoders and workers.
  await measure('火箭')
  const [plain, transparent] = [await measure('火箭原片'), await measure('火箭')]
  const told = ({ clip, screen }: typeof plain) => `${clip} of its frames, ${screen} of the screen`
  console.log(
    `a 60 Hz clip over a busy page, a second: ${told(plain)} as a plain video; ${told(transparent)} with transparency`,
  )
})
