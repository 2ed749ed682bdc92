// @vitest-environment happy-dom
import { render } from 'preact'
import { act } from 'preact/test-utils'
import { expect, test, vi } from 'vitest'
import { servicesReached } from '../../../platform/network/network'
import { ImageUtils } from '../../image/image_utils'
import type { ImageSource } from '../../util/image_source'
import { LoadImage, SourceImage } from './load_image'

test('a picture that is missing shows its error view, and the next address starts anew', async () => {
  const root = document.createElement('div')
  const show = (url: string) => act(() => render(<LoadImage url={url} errorBuilder={() => '无图'} />, root))
  await show('gift_box')
  expect(root.querySelector('img')?.src).toMatch(/\/assets\/images\/gift_box\.webp$/)
  await act(() => {
    root.querySelector('img')?.dispatchEvent(new Event('error'))
  })
  expect(root.textContent).toBe('无图')
  // The error was kept under the name gift_box, so another address doesn't match it and gets its
  // img.
  await show('assets/home/cover.webp')
  expect(root.querySelector('img')?.src).toMatch(/\/assets\/home\/cover\.webp$/)
  await show('')
  expect(root.innerHTML).toBe('')
})

// The number says how many tries fail first. Waiting 2 s and then 4 s puts the second try at 6 s,
// the one that succeeds.
test.each([
  ['the system has a network again', 0, () => window.dispatchEvent(new Event('online'))],
  ['messaging has connected', 0, () => servicesReached.emit()],
  ['two seconds have passed, and four more', 1, () => vi.advanceTimersByTime(6_000)],
])('a picture that was missed comes when %s', async (_, failures, pass) => {
  // Comes before the error, so that the wait for the next try runs on the fake timers.
  vi.useFakeTimers()
  let tries = 0
  vi.stubGlobal(
    'Image',
    class {
      /**
       * Picture puts its own handler here before it sets src, so the setter can answer at once.
       */
      onload = () => {}
      set src(_: string) {
        if (tries++ === failures) this.onload()
      }
    },
  )
  const root = document.createElement('div')
  await act(() => render(<LoadImage url="gift_box" errorBuilder={() => '无图'} />, root))
  const src = root.querySelector('img')?.src
  await act(() => {
    root.querySelector('img')?.dispatchEvent(new Event('error'))
  })
  expect(root.textContent).toBe('无图')
  await act(() => {
    pass()
  })
  expect(root.querySelector('img')?.src).toBe(src)
  vi.unstubAllGlobals()
  vi.useRealTimers()
})

// 16,000 squared is 256 million pixels, over the limit of 50 million. 3,000 squared is 9 million,
// which passes that one but not the 4 million for a GIF, known by the end of its name in upper or
// lower case.
test.each<readonly [string, number, ImageSource]>([
  ['takes a gigabyte to draw', 16_000, { kind: 'memory', address: 'data:image/png,' }],
  ['moves and is large', 3_000, { kind: 'network', url: 'https://example.com/a.GIF' }],
])('a picture of others that %s shows its error view', async (_, side, source) => {
  vi.spyOn(ImageUtils, 'open').mockResolvedValue({ src: 'data:image/png,', release: () => {} })
  const root = document.createElement('div')
  await act(() => render(<SourceImage source={source} errorBuilder={() => '无图'} />, root))
  const image = root.querySelector('img')!
  // Set by hand, as no real picture is decoded here. The properties are read-only, so they are
  // defined on the element itself, and before the load event, whose handler reads them.
  for (const name of ['naturalWidth', 'naturalHeight']) Object.defineProperty(image, name, { value: side })
  await act(() => {
    image.dispatchEvent(new Event('load'))
  })
  expect(root.textContent).toBe('无图')
})
