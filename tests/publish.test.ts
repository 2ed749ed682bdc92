import { readFileSync } from 'node:fs'
import type { Page, Route } from 'playwright-core'
import { beforeAll, expect, test } from 'vitest'
import { atRest } from './support/at_rest'
import { at, onTop } from './support/find'
import { fingersOn } from './support/fingers'
import { openPage } from './support/inside'
import { readToast, untilToastIsGone } from './support/toasts'
import { type Resident, useTown } from './support/town'

const town = useTown()
const tile = (index: number) => at(`dynamic_publish_image_tile_${index}`)
const add = at('dynamic_publish_image_add_button')

let ann: Resident
let bo: Resident
beforeAll(async () => {
  ;[ann, bo] = await Promise.all([town.resident(), town.resident()])
  await openPage(bo, '/companion/space', { userId: ann.userId })
  await openPage(ann, '/companion/space', { userId: ann.userId, initialTab: 'dynamics' })
})

async function openPublishPage(): Promise<void> {
  await ann.getByRole('button', { name: '发布动态' }).tap()
  await ann.waitForSelector(onTop('/dynamics/publish'))
}

/** The first choice opens the phone's own picker by itself. */
async function pick(kind: 'image' | 'video', files: readonly string[]): Promise<void> {
  await ann.tap(add)
  const chooser = ann.waitForEvent('filechooser')
  await ann.tap(at(`dynamic_publish_media_option_${kind}`))
  await (await chooser).setFiles(files)
  await ann.tap(at('media_sheet_confirm_button'))
}

async function publish(): Promise<void> {
  await ann.tap(at('dynamic_publish_submit_button'))
  await ann.waitForSelector(onTop('/companion/space'))
}

/** What the other one sees of the newest post. */
async function newestPost(phone: Page) {
  await phone.goBack()
  await openPage(phone, '/companion/space', { userId: ann.userId, initialTab: 'dynamics' })
  const post = phone.locator('[data-key^=companion_space_post_]').first()
  await post.waitFor()
  return post
}

const middleOf = async (selector: string) => {
  const { x, y, width, height } = (await ann.locator(selector).boundingBox())!
  return [x + width / 2, y + height / 2] as const
}

test('words, nine pictures in the order they were dragged to, and a skill: the other one sees them', async () => {
  await openPublishPage()
  await pick(
    'image',
    [1, 2, 3, 4, 6, 7, 8, 9, 10].map((number) => `sandbox/pictures/files/posts/${number}.webp`),
  )
  await ann.waitForSelector(tile(8))
  expect(await ann.locator(add).count()).toBe(0)
  const removeKeys = () =>
    ann
      .locator('[data-key^=dynamic_publish_image_remove_]')
      .evaluateAll((buttons) => buttons.map((button) => button.getAttribute('data-key')))
  const before = await removeKeys()
  const fingers = await fingersOn(ann)
  await fingers.drag(await middleOf(tile(8)), await middleOf(tile(0)), { holdMs: 300 })
  await expect.poll(removeKeys).toEqual([before.at(-1), ...before.slice(0, -1)])

  await ann.fill(at('dynamic_publish_text_input'), '九张图，一个晚上')
  await ann.tap(at('dynamic_publish_skill_tile'))
  const skill = ann.locator('[data-key^=dynamic_publish_skill_option_] b').first()
  const skillName = await skill.textContent()
  await atRest(ann)
  await skill.tap()
  await ann.locator(at('dynamic_publish_skill_text')).getByText(skillName!).waitFor()
  await publish()

  const post = await newestPost(bo)
  await post.getByText('九张图，一个晚上').waitFor()
  await post.getByText(skillName!).waitFor()
  expect(await post.getByRole('button', { name: /^图片 \d$/ }).count()).toBe(9)
})

test('a video can be looked at, taken out and chosen again; the other one plays it', async () => {
  await openPublishPage()
  const video = at('dynamic_publish_video_tile')
  await pick('video', ['sandbox/effects/assets/fireworks.mp4'])
  await ann.locator(video).getByText('fireworks.mp4').waitFor()
  await ann.tap(at('dynamic_publish_video_remove_button'))
  await ann.tap(add)
  await ann.tap(at('dynamic_publish_media_option_video'))
  await ann.tap(at('media_sheet_select'))
  await ann.tap(at('media_sheet_confirm_button'))
  await ann.waitForSelector(video)
  await publish()

  const post = await newestPost(bo)
  await post.getByRole('button', { name: '播放视频' }).tap()
  await bo.waitForSelector(onTop('/common/video-player'))
  await expect
    .poll(() => bo.locator('video').evaluate((element: HTMLVideoElement) => element.currentTime))
    .toBeGreaterThan(0)
})

test('what only has the name of a picture can’t be posted as one, and one with an odd name can', async () => {
  await openPublishPage()
  await untilToastIsGone(ann)
  await ann.tap(add)
  await ann.tap(at('dynamic_publish_media_option_image'))
  const choose = async (name: string, buffer: Buffer) => {
    const chooser = ann.waitForEvent('filechooser')
    await ann.tap(at('media_sheet_limited_access_action'))
    await (await chooser).setFiles({ name, mimeType: 'image/jpeg', buffer })
    await ann.tap(at('media_sheet_confirm_button'))
  }
  await choose('notes.jpg', Buffer.from('notes'))
  await readToast(ann, '图片加载失败')
  await choose('download.jfif', readFileSync('sandbox/pictures/files/posts/11.webp'))
  await ann.waitForSelector(tile(0))
  expect(await ann.locator(tile(1)).count()).toBe(0)
  await publish()
})

test('who taps twice for a skill on a slow line sees one sheet', async () => {
  const [skills, skillTile] = ['**/publish-skill-options', at('dynamic_publish_skill_tile')]
  town.expectErrors(/skill-options/)
  await untilToastIsGone(ann)
  await ann.route(skills, (request) => request.fulfill({ json: { code: 429, msg: '请稍后再试' } }), {
    times: 1,
  })
  await openPublishPage()
  await readToast(ann, '请稍后再试')

  const secondTap = async (request: Route) => {
    await ann.tap(skillTile)
    await ann.waitForSelector(at('dynamic_publish_skill_sheet'))
    await request.continue()
  }
  await ann.route(skills, secondTap, { times: 1 })
  await ann.tap(skillTile)
  const skill = ann.locator('[data-key^=dynamic_publish_skill_option_] b').first()
  await skill.waitFor()
  await atRest(ann)
  await skill.tap()
  await ann.waitForSelector(onTop('/dynamics/publish'))
  await ann.goBack()
})

test('who has written something is asked before the app starts anew for a page whose code is gone', async () => {
  town.expectErrors(/404|页面加载失败/)
  const text = at('dynamic_publish_text_input')
  await openPublishPage()
  await ann.fill(text, '写了很久')
  await ann.route('**/feedback_page*.js', (request) => request.fulfill({ status: 404 }))
  const tryTwice = async () => {
    await openPage(ann, '/feedback')
    await ann.locator(onTop('/feedback')).getByRole('button', { name: '重试', exact: true }).tap()
  }
  const question = ann.waitForEvent('dialog')
  await tryTwice()
  await (await question).dismiss()
  await ann.goBack()
  expect(await ann.inputValue(text)).toBe('写了很久')

  // A question would be refused by itself.
  await ann.fill(text, '')
  await tryTwice()
  await ann.waitForSelector(onTop('/home'))
})
