import { expect, test } from 'vitest'
import { Accounts } from '../sandbox/accounts/accounts'
import { at, onTop } from './support/find'
import { fingersOn } from './support/fingers'
import { signIn } from './support/sign_in'
import { readToast } from './support/toasts'
import { useTown } from './support/town'

const town = useTown()

test('a newcomer tells who they are and comes home, and others can see them', async () => {
  const [newcomer, resident] = await Promise.all([town.phone('a'), town.phone('b')])
  await Promise.all([signIn(town, newcomer, '13900000070'), signIn(town, resident, '13800000001')])
  const goOn = newcomer.locator(`${at('profile_setup_primary_button')}:enabled`)

  await newcomer.tap(at('profile_setup_gender_card_female'))
  await newcomer.tap(at('profile_setup_gender_tip_confirm_button'))
  await newcomer.tap(at('profile_setup_birth_date_field'))
  // Where the phone is, another year may have begun.
  const year = await newcomer.evaluate(() => new Date().getFullYear() - 20)
  // Taps alone wouldn't show that a finger turns a wheel.
  const fingers = await fingersOn(newcomer)
  const { x, y } = (await newcomer.locator(at('profile_birth_picker_year')).boundingBox())!
  await fingers.move([
    [x + 50, y + 80],
    [x + 50, y + 145],
  ])
  await expect.poll(() => chosen('year')).toBe(`${year - 1}`)
  // 31 January, then a month that is shorter.
  await newcomer.locator(at('profile_birth_picker_day')).getByText('31', { exact: true }).click()
  await expect.poll(() => chosen('day')).toBe('31')
  await newcomer.locator(at('profile_birth_picker_month')).getByText('4', { exact: true }).click()
  await expect.poll(() => chosen('day')).toBe('30')
  await newcomer.tap(at('profile_birth_picker_confirm_button'))
  const birthday = `${year - 1}-04-30`
  await newcomer.getByText(birthday).waitFor()
  await goOn.tap()

  await newcomer.waitForSelector(at('profile_setup_avatar_step'))
  await newcomer.goBack()
  await newcomer.reload()
  const chooser = newcomer.waitForEvent('filechooser')
  await newcomer.tap(at('profile_setup_upload_avatar_button'))
  const photo = 'sandbox/pictures/files/banners/starlight-wide.webp'
  await (await chooser).setFiles(photo)
  await newcomer.tap(at('media_sheet_confirm_button'))
  await newcomer.tap(`${at('common_image_crop_confirm_button')}:enabled`)
  await readToast(newcomer, '头像上传成功')
  const nickname = '新来的小鹿'
  await newcomer.fill(at('profile_setup_nickname_field'), nickname)
  await goOn.tap()

  await newcomer.tap(at('profile_setup_interest_option_连麦聊天'))
  await goOn.tap()
  await newcomer.waitForSelector(onTop('/home'))

  const account = town.sandbox
    .service(Accounts)
    .all()
    .find((account) => account.nickname === nickname)
  expect(account).toMatchObject({ gender: 'FEMALE', birthDate: birthday, needCompleteProfile: false })
  expect(account?.interestSkillIds).toHaveLength(1)
  await resident.waitForSelector(onTop('/home'))
  const picture = await resident.evaluate(async (address) => {
    const { width, height } = await createImageBitmap(await (await fetch(address)).blob())
    return width === height && width > 0
  }, account?.avatar ?? '')
  expect(picture).toBe(true)
  await newcomer.reload()
  await newcomer.waitForSelector(onTop('/home'))

  function chosen(wheel: string) {
    return newcomer.locator(`${at(`profile_birth_picker_${wheel}`)} [aria-selected=true]`).textContent()
  }
})
