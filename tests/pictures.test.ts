import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import type * as Pictures from './inside/pictures'
import { atRest } from './support/at_rest'
import { at } from './support/find'
import { fingersOn } from './support/fingers'
import { inside } from './support/inside'
import { useTown } from './support/town'

const on = inside<typeof Pictures>('pictures')
const town = useTown()

/**
 * A photo taken with the phone on its side: the file says that it has to be turned. Then it stands 600 wide and 900
 * high, red above green above blue.
 */
async function photoOnItsSide(page: Page): Promise<Buffer> {
  const jpeg = await page.evaluate(() => {
    const canvas = Object.assign(document.createElement('canvas'), { width: 900, height: 600 })
    const context = canvas.getContext('2d')!
    for (const [index, colour] of ['red', 'lime', 'blue'].entries()) {
      context.fillStyle = colour
      context.fillRect(index * 300, 0, 300, 600)
    }
    return canvas.toDataURL('image/jpeg', 1)
  })
  const bytes = Buffer.from(jpeg.split(',')[1] ?? '', 'base64')
  const turned = '4578696600004d4d002a00000008000101120003000000010006000000000000'
  const exif = Buffer.from(`ffe10022${turned}`, 'hex')
  return Buffer.concat([bytes.subarray(0, 2), exif, bytes.subarray(2)])
}

/** A picture's size, and its colours down the middle. */
const look = (phone: Page, address: string) =>
  phone.evaluate(async (url) => {
    const picture = await createImageBitmap(await (await fetch(url)).blob())
    const { width, height } = picture
    const context = new OffscreenCanvas(width, height).getContext('2d')!
    context.drawImage(picture, 0, 0)
    const colours = [0.05, 0.45, 0.55, 0.95].map((share) => {
      const colour = context.getImageData(width / 2, Math.floor(height * share), 1, 1).data
      return ['red', 'green', 'blue'][colour.indexOf(Math.max(...colour.subarray(0, 3)))]
    })
    return { width, height, colours }
  }, address)

test('a photo is picked, cropped as it is seen, and there for others', async () => {
  const phone = await town.resident()
  const fingers = await fingersOn(phone)
  const chooser = phone.waitForEvent('filechooser')
  const stored = on(phone, ({ storeAvatar }) => storeAvatar())
  const buffer = await photoOnItsSide(phone)
  await (await chooser).setFiles({ name: 'IMG_1.JPG', mimeType: 'image/jpeg', buffer })
  await phone.tap(at('media_sheet_confirm_button'))

  const done = phone.locator(`${at('common_image_crop_confirm_button')}:enabled`)
  // This waits until the page is at rest, too.
  await done.tap({ trial: true })
  await fingers.move([
    [195, 350],
    [195, 550],
  ])
  await done.tap()
  const other = await town.phone('b')
  expect(await look(other, new URL(await stored).pathname)).toEqual({
    width: 600,
    height: 600,
    colours: ['red', 'red', 'green', 'green'],
  })
})

test('pictures in full turn, grow and go with the fingers', async () => {
  const phone = await town.phone()
  const fingers = await fingersOn(phone)
  const picture = (colour: string) =>
    `data:image/svg+xml;base64,${btoa(`<svg xmlns="http://www.w3.org/2000/svg" width="40" height="30"><rect width="40" height="30" fill="${colour}"/></svg>`)}`
  const closed = on(phone, ({ preview }, paths) => preview(paths), ['', picture('red'), picture('blue')])
  const indicator = phone.locator(at('common_image_preview_indicator'))
  const shown = phone.locator(`${at('common_image_preview_page_view')} img`).first()
  const width = async () => Math.round((await shown.boundingBox())?.width ?? 0)
  await expect.poll(() => indicator.textContent()).toBe('1/2')
  await expect.poll(width).toBe(390)
  // A slow phone that is still busy with the page takes two quick taps for slow ones.
  await atRest(phone)
  await phone.waitForTimeout(400)

  await fingers.doubleTap([195, 400])
  // As high as the page: 844 / 292.5 times.
  await expect.poll(width).toBe(1125)
  await fingers.doubleTap([195, 400])
  await expect.poll(width).toBe(390)
  await fingers.move(
    [
      [150, 400],
      [50, 400],
    ],
    [
      [240, 400],
      [340, 400],
    ],
  )
  await expect.poll(width).toBeGreaterThan(800)
  await fingers.doubleTap([195, 400])
  await expect.poll(width).toBe(390)

  await fingers.move([
    [300, 400],
    [60, 400],
  ])
  await expect.poll(() => indicator.textContent()).toBe('2/2')
  await fingers.move([
    [195, 400],
    [195, 430],
  ])
  expect(await indicator.textContent()).toBe('2/2')
  await fingers.move([
    [195, 300],
    [195, 600],
  ])
  await closed
  await indicator.waitFor({ state: 'detached' })
})
