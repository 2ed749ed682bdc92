/*
 * Shows pictures through the app's image cache in workbench windows and judges it from two sides:
 * the width a window reports, and the requests that reach a small local server. The request path
 * steers that server: `/open` makes a picture readable across origins, `missing` makes it a 404.
 * The tests share the server and its log, so the one that counts requests empties the log before
 * each stretch it measures.
 */
import { createServer } from 'node:http'
import type { AddressInfo } from 'node:net'
import { afterAll, beforeAll, expect, test } from 'vitest'
import type * as Files from '../src/platform/files/browser_file_store'
import type * as ImageCache from '../src/platform/image_cache/image_cache'
import type * as SamePicture from './support/same_picture'
import { useWorkbench, type Window } from './support/workbench'

const bench = useWorkbench()
const module = '/src/platform/image_cache/image_cache.ts'

/** A host of pictures that notes what it is asked for. */
const asked: string[] = []
const host = createServer((request, response) => {
  asked.push(request.url ?? '')
  // Without this header a page of another origin can still show the picture but can't read its
  // bytes, which is the case that `/closed` stands for.
  if (request.url?.startsWith('/open')) response.setHeader('Access-Control-Allow-Origin', '*')
  // Keeps the browser's HTTP cache from answering a repeat, which would hide whether the app's own
  // cache did.
  response.setHeader('Cache-Control', 'no-store')
  if (request.url?.includes('missing')) response.writeHead(404).end()
  else
    response
      .setHeader('Content-Type', 'image/svg+xml')
      .end('<svg xmlns="http://www.w3.org/2000/svg" width="7" height="7"/>')
})
// Port 0 lets the system choose a free port, so `addressOf` has a port to read only after this is
// done.
beforeAll(() => new Promise<void>((done) => host.listen(0, done)))
afterAll(() => host.close())

const addressOf = (path: string) => `http://localhost:${(host.address() as AddressInfo).port}${path}`

/** Shows a picture as a view does. Gives its width, or nothing after an error event. */
const show = (window: Window, path: string) =>
  window.use<typeof ImageCache, number | undefined, string>(
    module,
    async ({ loadNetworkImage }, url) => {
      const { src, keep, release } = await loadNetworkImage(url)
      const image = new Image()
      image.src = src
      return image
        .decode()
        .then(
          () => {
            // Reached only when decoding worked, so a broken picture is never kept. `release`
            // follows either outcome, because the error has become `undefined` by then.
            keep?.()
            return image.width
          },
          () => undefined,
        )
        .finally(release)
    },
    addressOf(path),
  )

const isKept = (window: Window, path: string) =>
  window.use<typeof Files, boolean, string>(
    '/src/platform/files/browser_file_store.ts',
    async ({ pictureStore }, url) =>
      (await pictureStore.read(`/image_cache/${encodeURIComponent(url)}`)) !== undefined,
    addressOf(path),
  )

test('a picture that was shown before comes from the device, also after a reload and in another window', async () => {
  const window = await bench.open()
  expect(await show(window, '/open/a.svg')).toBe(7)
  // Keeping may end after the picture is shown, so this polls; the log is emptied only once the
  // picture is stored.
  await expect.poll(() => isKept(window, '/open/a.svg')).toBe(true)
  asked.length = 0
  // The first picture isn't stored again when another view shows it, so the next one has its turn at once.
  expect(await show(window, '/open/a.svg')).toBe(7)
  expect(await show(window, '/open/next.svg')).toBe(7)
  await expect.poll(() => isKept(window, '/open/next.svg')).toBe(true)
  // In the same window the repeat may cost one request. None at all is demanded further down,
  // after the reload and in the second window together.
  expect(asked.filter((path) => path === '/open/a.svg')).toHaveLength(1)
  asked.length = 0
  await window.reload()
  expect(await show(window, '/open/a.svg')).toBe(7)
  const second = await bench.open()
  expect(await show(second, '/open/a.svg')).toBe(7)
  expect(asked).toEqual([])
})

test('a picture whose host lets nobody read it still shows, and a missing one gives the view its error', async () => {
  const window = await bench.open()
  expect(await show(window, '/closed/b.svg')).toBe(7)
  // The error has to come from decoding: if `loadNetworkImage` itself rejected, `show` would
  // reject too, and the test would fail here.
  expect(await show(window, '/open/missing.svg')).toBeUndefined()
})

test('a picture that is on the screen is there at once in another view, too', async () => {
  const window = await bench.open()
  const seen = await window.use<typeof SamePicture, unknown, string>(
    '/tests/support/same_picture.tsx',
    ({ showAgain }, url) => showAgain(url),
    addressOf('/open/a.svg'),
  )
  expect(seen).toEqual({ seen: ['visible', 'visible'], moving: 0 })
})
