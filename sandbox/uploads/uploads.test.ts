import { rmSync } from 'node:fs'
import { expect, test } from 'vitest'
import { useBackEnd } from '../../tests/support/back_end'
import { Uploads } from './uploads'

let now = Date.now()
const backEnd = useBackEnd({ now: () => now })

const presign = (scene: string, extension: string, as?: string) =>
  backEnd.call('POST', '/api/v1/uploads/presigned-url', { as, body: { scene, extension } })
const put = (url: string, body: string) =>
  fetch(url, { method: 'PUT', body, headers: { 'Content-Type': 'text/html' } })

test('a file that was put where the back end said is there for everybody, as what its name says', async () => {
  const { data } = await presign('AVATAR', 'PNG', 'anna')
  expect((await fetch(data.accessUrl)).status).toBe(404)
  expect((await put(data.uploadUrl, '<script>alert(1)</script>')).status).toBe(200)
  const file = await fetch(data.accessUrl)
  expect([file.status, file.headers.get('Content-Type'), file.headers.get('X-Content-Type-Options')]).toEqual(
    [200, 'image/png', 'nosniff'],
  )
  expect(await file.text()).toBe('<script>alert(1)</script>')
})

test('only signed-in users get an address, and only for the kinds of file of its scene', async () => {
  expect(await presign('AVATAR', 'png')).toMatchObject({ code: 401, data: null })
  for (const [scene, extension] of [
    ['AVATAR', 'svg'],
    ['AVATAR', 'html'],
    ['AVATAR', '../../x.png'],
    ['constructor', 'png'],
  ] as const) {
    expect((await presign(scene, extension, 'anna')).code, `${scene} ${extension}`).toBe(400)
  }
})

test('an address that was changed or is too old takes nothing', async () => {
  const { data } = await presign('AVATAR', 'png', 'anna')
  const other = (await presign('AVATAR', 'png', 'anna')).data.accessUrl
  for (const url of [
    data.uploadUrl.replace(data.accessUrl, other),
    data.uploadUrl.replace(/limit=\d+/, 'limit=9999999999'),
    data.accessUrl,
  ]) {
    const reply = await put(url, 'x')
    expect([reply.status, await reply.text()]).toEqual([403, expect.stringContaining('AccessDenied')])
  }
  now += 16 * 60 * 1000
  expect((await put(data.uploadUrl, 'x')).status).toBe(403)
})

/** 3,000 × 3,000 pixels: a still picture may have them, but twelve moving ones would take all of a phone's time. */
const moving = {
  png: '89504e470d0a1a0a0000000d4948445200000bb800000bb80100000000ffffffff000000086163544c0000003200000000',
  gif: '474946383961b80bb80b',
  webp: '524946460000000057454250565038580a00000002000000b70b00b70b00',
}
/** The first bytes of pictures of 16,000 × 16,000 pixels. A file of 50 kB can hold one, and takes a gigabyte to draw. */
const vast = {
  png: '89504e470d0a1a0a0000000d4948445200003e8000003e80010000000',
  gif: '474946383961803e803e',
  jpg: 'ffd8ffe000104a46494600010101004800480000ffc00011083e803e80030122000211010311',
  webp: '524946460000000057454250565038580a000000000000007f3e007f3e00',
}

/** The beginning of a GIF whose screen is 1 × 1. Its first frame comes after two extensions, and tells the size. */
function gifHead(...frame: readonly [left: number, top: number, width: number, height: number]): string {
  const place = Buffer.from(Uint16Array.from(frame).buffer).toString('hex')
  return `47494638396101000100800000000000ffffff21fe022c2c012c0021f90400000000002c${place}`
}

test('a picture that no phone can draw is refused', async () => {
  const gifs = [gifHead(0, 0, 7000, 7000), gifHead(7000, 7000, 1, 1)]
  // A phone sends neither BMP nor AVIF, whatever the file is called.
  const rare = ['424d'.padEnd(40, '0'), '00000014667479706d69663100000000617669660000']
  const still = [moving.png.replace('6163544c', '74455874'), moving.webp.replace('0a00000002', '0a00000000')]
  const manyScans = `ffd8${'ffda0000'.repeat(100)}`
  const voice = '00000014667479704d344120000000006d70343200006176696600'
  const sound = [vast.png.replaceAll('3e80', '0380'), gifHead(0, 0, 700, 700), voice, ...still]
  const heads = [
    ['jpg', manyScans] as const,
    ...Object.entries(vast),
    ...Object.entries(moving),
    ...[...gifs, ...rare, ...sound].map((head) => ['png', head] as const),
  ]
  for (const [extension, head] of heads) {
    const { data } = await presign('AVATAR', extension, 'anna')
    const body = new Uint8Array(500)
    body.set(Buffer.from(head, 'hex'))
    const reply = await fetch(data.uploadUrl, { method: 'PUT', body })
    expect(reply.status, `${extension} ${head}`).toBe(sound.includes(head) ? 200 : 413)
  }
})

test('a file that could not be stored is no success', async () => {
  const { data } = await presign('AVATAR', 'png', 'anna')
  rmSync(backEnd.sandbox.service(Uploads).path(''), { recursive: true })
  expect((await put(data.uploadUrl, 'x')).status).toBe(500)
})
