import type { Page } from 'playwright-core'
import { beforeAll, expect, test } from 'vitest'
import type * as Chat from './inside/chat'
import { at, onTop } from './support/find'
import { inside, openLink } from './support/inside'
import { useLines } from './support/line'
import { readToast, untilToastIsGone } from './support/toasts'
import { type Resident, useTown } from './support/town'
import { vastPng } from './support/vast_png'

const on = inside<typeof Chat>('chat')
const town = useTown()
const newLine = useLines(town)

const field = at('chat_detail_input')
const photo = 'sandbox/pictures/files/banners/starlight-wide.webp'

async function openChat(phone: Page, { userId }: Resident): Promise<void> {
  await openLink(phone, `/chat/detail?targetUserId=${userId}`)
  await phone.waitForSelector(field)
}

/** Somebody whose messages go out: who has just come home may not be connected yet. */
async function person(port?: number): Promise<Resident> {
  const phone = await town.resident(port)
  await on(phone, ({ session }) => session.ensureConnected())
  return phone
}

let ann: Resident
let bo: Resident
beforeAll(async () => {
  ;[ann, bo] = await Promise.all([person(), person()])
  await Promise.all([openChat(ann, bo), openChat(bo, ann)])
})

const tap = (phone: Page, name: string) => phone.getByTitle(name, { exact: true }).tap()

async function say(phone: Page, text: string): Promise<void> {
  await phone.fill(field, text)
  await tap(phone, '发送')
}

/** In a bubble, not in the field. */
const bubble = (phone: Page, text: string) => phone.getByRole('article').filter({ hasText: text })

test('two people send each other words, emoji, a picture and their voice; what one was writing waits', async () => {
  await say(ann, '在吗？')
  await bubble(bo, '在吗？').waitFor()
  await bo.fill(field, '在')
  await tap(bo, '表情')
  await bo.tap(at('app_emoji_item_emoji_001'))
  await tap(bo, '发送')
  await bubble(ann, '在').getByRole('img', { name: '龇牙' }).waitFor()
  expect(await bo.inputValue(field)).toBe('')

  const chooser = ann.waitForEvent('filechooser')
  await tap(ann, '图片')
  await (await chooser).setFiles(photo)
  await ann.tap(at('media_sheet_confirm_button'))
  await bo.locator('[data-key^=chat_message_image_tap_]').waitFor()

  await tap(ann, '语音')
  await ann.tap(at('chat_voice_record_button'))
  await expect.poll(() => ann.textContent(at('chat_voice_duration'))).not.toBe('00:00')
  await ann.tap(at('chat_voice_record_button'))
  await ann.tap(`${at('chat_voice_send_button')}:enabled`)
  // The clip is so short that the page itself has to look out for the moment when it plays.
  const playing = bo.waitForFunction(
    () => document.querySelector('[data-key^=chat_message_voice_wave_active_]') !== null,
  )
  await bo.tap('[data-key^=chat_message_voice_tap_]')
  await playing
  await bo.locator('[data-key^=chat_message_voice_wave_idle_]').waitFor()

  await bo.fill(field, '好呀，晚上八点')
  await bo.reload()
  await bo.waitForSelector(onTop('/home'))
  await openChat(bo, ann)
  await expect.poll(() => bo.inputValue(field)).toBe('好呀，晚上八点')
})

function blackBmp(width: number, height: number): Buffer {
  const headBytes = 54
  const file = Buffer.alloc(headBytes + width * height * 3)
  file.write('BM')
  file.writeUInt32LE(file.length, 2)
  file.writeUInt32LE(headBytes, 10)
  file.writeUInt32LE(40, 14)
  file.writeUInt32LE(width, 18)
  file.writeUInt32LE(height, 22)
  // One plane of 24 bits a pixel.
  file.writeUInt16LE(1, 26)
  file.writeUInt16LE(24, 28)
  return file
}

test('a photo of many megabytes or megapixels, or of a rare kind, reaches the other one as phones show it', async () => {
  const noisy = await ann.evaluate(() => {
    const canvas = Object.assign(document.createElement('canvas'), { width: 1800, height: 2400 })
    const context = canvas.getContext('2d')!
    const noise = context.createImageData(1800, 2400)
    for (let at = 0; at < noise.data.length; at++) noise.data[at] = at % 4 === 3 ? 255 : (at * 31) % 251
    context.putImageData(noise, 0, 0)
    return canvas.toDataURL('image/jpeg', 0.95)
  })
  const heavy = { mimeType: 'image/jpeg', buffer: Buffer.from(noisy.split(',')[1]!, 'base64') }
  const vast = { mimeType: 'image/png', buffer: vastPng(7200, 9600) }
  const rare = { mimeType: 'image/bmp', buffer: blackBmp(1440, 1920) }
  const pictures = (phone: Page) => phone.locator('[data-key^=chat_message_image_tap_]')
  for (const photo of [heavy, vast, rare]) {
    // Counted on Ann's phone, since Bo's may still be loading the earlier pictures.
    const before = await pictures(ann).count()
    const chooser = ann.waitForEvent('filechooser')
    await tap(ann, '图片')
    await ann.tap(at('media_sheet_limited_access_action'))
    await (await chooser).setFiles({ name: 'a', ...photo })
    await ann.locator(at('media_sheet_select')).nth(1).tap()
    await ann.tap(at('media_sheet_confirm_button'))
    await pictures(bo).nth(before).tap()
    const shown = bo.locator(`${at('common_image_preview_page_view')} img`).last()
    await expect.poll(() => shown.evaluate((image: HTMLImageElement) => image.naturalWidth)).toBe(1440)
    await bo.tap(at('common_image_preview_close_button'))
  }
})

test('who is blocked finds their message unsent, and sends it again once they may', async () => {
  const toggle = async (label: string) => {
    await tap(ann, '更多')
    await ann.getByRole('dialog').getByRole('button', { name: label }).tap()
  }
  await toggle('拉黑')
  await ann.getByText('你已拉黑对方，无法发送消息').waitFor()
  await ann.waitForSelector(`${field}:disabled`)

  await say(bo, '怎么不理我了')
  const retry = bo.locator('[data-key^=chat_message_retry_]')
  await retry.waitFor()
  await expect.poll(() => bo.inputValue(field)).toBe('怎么不理我了')

  await untilToastIsGone(ann)
  await toggle('已拉黑')
  await readToast(ann, '已解除拉黑')
  await retry.tap()
  await bubble(ann, '怎么不理我了').waitFor()
  await retry.waitFor({ state: 'detached' })
  expect(await bubble(bo, '怎么不理我了').count()).toBe(1)
})

test('keyboard and emoji take turns while the field stays in its place, and sending keeps the keyboard', async () => {
  const keyboard = async (height: number) => {
    await ann.setViewportSize({ width: 390, height: 844 - height })
    // The app hears of it with the next frame.
    await ann.waitForSelector('[data-keyboard]', { state: height > 0 ? 'attached' : 'detached' })
  }
  const look = () =>
    ann.locator(field).evaluate((element) => ({
      top: Math.round(element.getBoundingClientRect().top),
      isTyping: element === document.activeElement,
    }))
  await ann.tap(field)
  await keyboard(300)
  const { top } = await look()
  await say(ann, '你好')
  await bubble(ann, '你好').last().waitFor()
  expect(await look()).toEqual({ top, isTyping: true })

  await tap(ann, '表情')
  await expect.poll(look).toEqual({ top, isTyping: false })
  await keyboard(0)
  expect(await look()).toEqual({ top, isTyping: false })
  await tap(ann, '表情')
  await expect.poll(look).toEqual({ top, isTyping: true })
  await keyboard(300)
  expect(await look()).toEqual({ top, isTyping: true })
})

test('a link leads from one chat to another; what comes into the first meanwhile stays unread', async () => {
  const cy = await town.resident()
  const unread = () => on(ann, ({ session }) => session.chatUnreadCount)
  const chats = () => ann.locator('[data-route="/chat/detail"]').count()
  await expect.poll(unread).toBe(0)
  for (const _ of ['once', 'and again']) await openLink(ann, `/chat/detail?targetUserId=${cy.userId}`)
  expect(await chats()).toBe(2)
  await say(bo, '人呢')
  await expect.poll(unread).toBe(1)
  await ann.goBack()
  await bubble(ann, '人呢').waitFor()
  await expect.poll(unread).toBe(0)
})

test('on a bad line nothing is lost or said twice: who leaves the chat meanwhile finds it as it is', async () => {
  town.expectErrors(/net::ERR|WebSocket|API|IM |网络异常/)
  const line = await newLine()
  const cy = await person(line.port)
  await bo.goBack()
  await bo.waitForSelector(onTop('/home'))
  await Promise.all([openChat(cy, bo), openChat(bo, cy)])
  await say(cy, '喂')
  await bubble(bo, '喂').waitFor()
  // Once Cy's phone can send again, it knows that the message has arrived.
  await cy.getByTitle('发送', { exact: true }).tap({ trial: true })

  line.set('deaf')
  await say(cy, '听得到吗')
  await bubble(bo, '听得到吗').waitFor()
  await cy.fill(field, '我这边')
  await cy.goBack()
  await cy.waitForSelector(onTop('/home'))
  await openChat(cy, bo)
  await bubble(cy, '听得到吗').waitFor()
  expect(await cy.inputValue(field)).toBe('我这边')

  line.set('cut')
  await cy.locator(onTop('/chat/detail')).getByText('聊天服务恢复中').waitFor()
  await say(bo, '听得到')
  await cy.fill(field, '我这边信号不好')
  line.set('open')
  await cy.getByText('听得到', { exact: true }).waitFor()
  await tap(cy, '发送')
  await bubble(bo, '我这边信号不好').waitFor()
  for (const phone of [bo, cy]) {
    const said = async () =>
      (await phone.getByRole('article').allInnerTexts()).map((text) => text.split('\n').at(-1))
    await expect.poll(said).toEqual(['喂', '听得到吗', '听得到', '我这边信号不好'])
  }
})
