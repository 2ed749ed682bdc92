import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { useEffectSamples } from './support/effect_samples'

const openSamples = useEffectSamples()

/** How much of the effect's room is painted, from 0 to 1. */
const paintedShare = () => {
  const box = document.querySelector('[data-key=effect]')
  const shapes = box?.querySelectorAll('svg path').length ?? 0
  const picture = box?.querySelector<HTMLCanvasElement | HTMLImageElement | HTMLVideoElement>(
    'canvas, img, video',
  )
  if (!picture) return shapes > 10 ? 1 : 0
  const context = new OffscreenCanvas(40, 40).getContext('2d')!
  context.drawImage(picture, 0, 0, 40, 40)
  const { data } = context.getImageData(0, 0, 40, 40)
  return data.filter((value, index) => index % 4 === 3 && value > 20).length / 1600
}

test('every kind of effect plays, and a broken one gives way to its picture', async () => {
  const { page, play } = await openSamples()
  // A bad download is no reason to go without the effect.
  await page.route('**/whale.vap.mp4', (route) => route.fulfill({ body: 'half a video' }), { times: 1 })
  for (const name of ['玫瑰', '皇冠', '彩带', '火箭', '鲸鱼', '烟花', '爱心', '金币', '横幅', '损坏']) {
    await play(name)
    await expect.poll(() => page.evaluate(paintedShare), { message: name }).toBeGreaterThan(0.04)
  }
  await play('没有图片')
  await page.waitForSelector('[data-key=effect_missing]')
})

test('an effect that can’t be drawn, as the line has lost what draws it, leaves the next one whole', async () => {
  const { page, play } = await openSamples()
  const lost = page.waitForEvent('requestfailed')
  await page.route('**/pixel_painter_worker*', (route) => route.abort(), { times: 1 })
  await play('鲸鱼')
  await lost
  await page.waitForTimeout(500)
  await play('')
  await play('鲸鱼')
  await expect.poll(() => page.evaluate(paintedShare)).toBeGreaterThan(0.04)
})

/** What an effect shows at this moment, to tell whether it moves. */
const readPicture = () => {
  const picture = document.querySelector('[data-key=effect] :is(canvas, svg, video)')
  if (picture instanceof HTMLCanvasElement) return picture.toDataURL()
  return picture instanceof HTMLVideoElement ? String(picture.currentTime) : (picture?.innerHTML ?? '')
}

test('under another page an effect stands still, and goes on after it', async () => {
  const { page, play } = await openSamples()
  const moves = async () => {
    const before = await page.evaluate(readPicture)
    await page.waitForTimeout(150)
    return before !== '' && before !== (await page.evaluate(readPicture))
  }
  for (const name of ['玫瑰', '彩带', '火箭', '烟花']) {
    await play(name)
    await expect.poll(moves, { message: name }).toBe(true)
    await page.evaluate(() => void window.samples.navigator.push('/usual'))
    await expect.poll(moves, { message: `${name} under a page` }).toBe(false)
    await page.goBack()
    await expect.poll(moves, { message: `${name} after it` }).toBe(true)
  }
})

/** How many objects of these kinds are alive after a full clean-up of the memory, and the megabytes in use. */
async function countLiving(page: Page) {
  const session = await page.context().newCDPSession(page)
  const counts: Record<string, number> = {}
  for (const kind of [
    'HTMLVideoElement',
    'HTMLAudioElement',
    'HTMLCanvasElement',
    'SVGSVGElement',
    'ImageBitmap',
    'Worker',
  ]) {
    const prototype = await session.send('Runtime.evaluate', { expression: `${kind}.prototype` })
    const { objects } = await session.send('Runtime.queryObjects', {
      prototypeObjectId: prototype.result.objectId ?? '',
    })
    const { result } = await session.send('Runtime.callFunctionOn', {
      objectId: objects.objectId,
      functionDeclaration: 'function () { return this.length }',
    })
    counts[kind] = result.value
  }
  // The worker that looks after kept pictures isn't counted: it comes a minute after the last one, and stays.
  const keepers = page.workers().filter((worker) => worker.url().includes('image_keeper'))
  counts.Worker = (counts.Worker ?? 0) - keepers.length
  const { usedSize } = await session.send('Runtime.getHeapUsage')
  await session.detach()
  return { counts, megabytes: usedSize / 1024 / 1024 }
}

/** What `countLiving` gives once it stays the same: on a busy machine an ended effect is put away slowly. */
async function countLeft(page: Page) {
  for (let before = await countLiving(page); ; ) {
    await page.waitForTimeout(1000)
    const now = await countLiving(page)
    if (JSON.stringify(now.counts) === JSON.stringify(before.counts)) return now
    before = now
  }
}

test('fifty effects in a row leave nothing behind', async () => {
  const { page, play } = await openSamples()
  const names = ['玫瑰', '火箭', '彩带', '烟花', '皇冠', '鲸鱼', '爱心', '横幅', '金币', '损坏']
  const playAll = async () => {
    for (const name of names) {
      await play(name)
      // A handle on the element would keep it alive.
      await page
        .locator('[data-key=effect] :is(canvas, svg, img, video)')
        .first()
        .waitFor({ state: 'attached' })
      await page.waitForTimeout(100)
    }
    await play('')
    await page.waitForTimeout(500)
  }
  await playAll()
  const before = await countLeft(page)
  for (let round = 0; round < 4; round++) await playAll()
  const after = await countLeft(page)
  // An older browser may have put something away only now.
  for (const [kind, count] of Object.entries(before.counts))
    expect(after.counts[kind], kind).toBeLessThanOrEqual(count)
  expect(after.megabytes - before.megabytes).toBeLessThan(2)
})

declare global {
  interface Window {
    samples: { navigator: { push(name: string): void } }
    contexts: WebGLRenderingContext[]
  }
}

/** Makes the app take the browser's imitation for a graphics processor, and notes each WebGL context. */
const pretendGpu = () => {
  window.contexts = []
  const { prototype } = WebGLRenderingContext
  prototype.getExtension = new Proxy(prototype.getExtension, {
    apply(getExtension, context, words) {
      if (words[0] !== 'WEBGL_debug_renderer_info') return Reflect.apply(getExtension, context, words)
      window.contexts.push(context)
      return null
    },
  })
}

test('videos with transparency give their WebGL contexts back', async () => {
  const { page, play } = await openSamples(pretendGpu)
  // A browser takes the oldest context away when there are sixteen.
  for (let time = 0; time < 18; time++) {
    await play('鲸鱼')
    await page.locator('[data-key=effect] canvas').waitFor({ state: 'attached' })
  }
  await play('')
  const openContexts = () =>
    page.evaluate(() => window.contexts.filter((context) => !context.isContextLost()).length)
  await expect.poll(openContexts).toBe(0)
  expect(await page.evaluate(() => window.contexts.length)).toBe(18)
})
