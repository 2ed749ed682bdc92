import type { Page } from 'playwright-core'
import { beforeAll, expect, test } from 'vitest'
import { Accounts } from '../sandbox/accounts/accounts'
import { ProfileReviews } from '../sandbox/profiles/profile_reviews'
import { at, onTop } from './support/find'
import { fingersOn } from './support/fingers'
import { openLink, openPage } from './support/inside'
import { pickPhotos, recordVoice } from './support/own_media'
import { readToast } from './support/toasts'
import { type Resident, useTown } from './support/town'

const town = useTown()
const tile = (index: number) => at(`profile_edit_photo_tile_${index}`)
const publish = at('profile_edit_publish_button')
const accountOf = ({ userId }: Resident) => town.sandbox.service(Accounts).find(userId)!

let ann: Resident
let bo: Resident
beforeAll(async () => {
  ;[ann, bo] = await Promise.all([town.resident(), town.resident()])
})

async function openEditor(phone: Resident): Promise<void> {
  await openPage(phone, '/companion/space', { userId: phone.userId })
  await phone.tap(`${onTop('/companion/space')} ${at('companion_space_edit')}`)
  await phone.waitForSelector(at('profile_edit_page'))
}

const middleOf = async (phone: Page, selector: string) => {
  const { x, y, width, height } = (await phone.locator(selector).boundingBox())!
  return [x + width / 2, y + height / 2] as const
}

test('what one changes of their profile, the other sees in the space, in the chat and hears', async () => {
  const before = accountOf(ann)
  await openLink(bo, `/chat/detail?targetUserId=${ann.userId}`)
  await openEditor(ann)
  await pickPhotos(ann, 'profile_edit_avatar_replace_button', ['banners/starlight-wide'], { isFirst: true })
  await ann.tap(`${at('common_image_crop_confirm_button')}:enabled`)
  await ann.waitForSelector(onTop('/auth/profile-edit'))
  await pickPhotos(ann, 'profile_edit_photo_add_button', [
    'banners/party-night-wide',
    'banners/leaderboard-wide',
  ])
  const last = before.photos.length + 2
  await ann.waitForSelector(tile(last))
  const fingers = await fingersOn(ann)
  await fingers.drag(await middleOf(ann, tile(last)), await middleOf(ann, tile(1)), { holdMs: 300 })

  await ann.fill(at('profile_edit_nickname_input'), '海盐气泡水')
  await ann.fill(at('profile_edit_introduction_input'), '今晚有空，来玩吗？')
  await recordVoice(ann, 'profile_edit_voice_row')
  await ann.getByText('已设置，点击编辑').waitFor()
  await ann.tap(publish)
  await readToast(ann, '资料发布成功')
  await ann.waitForSelector(onTop('/companion/space'))
  await ann.getByText('海盐气泡水').first().waitFor()

  const { avatar, photos, voiceSignatureUrl } = accountOf(ann)
  expect([avatar, ...photos, voiceSignatureUrl].filter((url) => url.startsWith('/uploads/'))).toHaveLength(4)
  // The last one was dragged to the front.
  expect(photos.slice(1, -1)).toEqual(before.photos)

  await openPage(bo, '/companion/space', { userId: ann.userId })
  const profile = bo.locator(at('companion_space_profile_section'))
  await profile.getByText('今晚有空，来玩吗？').waitFor()
  await profile.getByText('语音介绍').tap()
  await bo.goBack()
  await bo.waitForSelector(onTop('/chat/detail'))
  await bo.goBack()
  await bo.waitForSelector(onTop('/home'))
  await openLink(bo, `/chat/detail?targetUserId=${ann.userId}`)
  await bo.getByText('海盐气泡水').first().waitFor()
})

test('what is under review can’t be changed again, and the rest can', async () => {
  const reviews = town.sandbox.service(ProfileReviews)
  reviews.rules.value = { ...reviews.rules.value, nickname: true }
  const { nickname } = accountOf(bo)
  await openEditor(bo)
  await bo.fill(at('profile_edit_nickname_input'), '等审核的名字')
  await bo.tap(publish)
  await readToast(bo, '资料已提交审核')
  await bo.waitForSelector(onTop('/companion/space'))

  await bo.tap(at('companion_space_edit'))
  const field = bo.locator(at('profile_edit_nickname_input'))
  const shows = (name: string, isEditable: boolean) =>
    expect.poll(async () => [await field.inputValue(), await field.isEditable()]).toEqual([name, isEditable])
  await shows(nickname, false)
  await bo.fill(at('profile_edit_introduction_input'), '新的介绍')
  await bo.tap(publish)
  await bo.waitForSelector(onTop('/companion/space'))
  expect(accountOf(bo)).toMatchObject({ nickname, introduction: '新的介绍' })
  reviews.decide(bo.userId, 'nickname', true)
  await bo.tap(at('companion_space_edit'))
  await shows('等审核的名字', true)
})
