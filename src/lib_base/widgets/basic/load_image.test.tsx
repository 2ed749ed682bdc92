// @vitest-environment happy-dom
import { render } from 'preact'
import { act } from 'preact/test-utils'
import { expect, test, vi } from 'vitest'
import { LoadImage } from './load_image'

test('a picture that is missing shows its error view, and the next address starts anew', async () => {
  const root = document.createElement('div')
  const show = (url: string) => act(() => render(<LoadImage url={url} errorBuilder={() => '无图'} />, root))
  await show('gift_box')
  expect(root.querySelector('img')?.src).toMatch(/\/assets\/images\/gift_box\.webp$/)
  await act(() => {
    root.querySelector('img')?.dispatchEvent(new Event('error'))
  })
  expect(root.textContent).toBe('无图')
  await show('assets/home/cover.webp')
  expect(root.querySelector('img')?.src).toMatch(/\/assets\/home\/cover\.webp$/)
  await show('')
  expect(root.innerHTML).toBe('')
})

test('a picture that was missed without a network comes with it', async () => {
  vi.stubGlobal(
    'Image',
    class {
      onload = () => {}
      set src(_: string) {
        this.onload()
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
    window.dispatchEvent(new Event('online'))
  })
  expect(root.querySelector('img')?.src).toBe(src)
  vi.unstubAllGlobals()
})
