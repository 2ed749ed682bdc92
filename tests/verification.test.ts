import { expect, test } from 'vitest'
import { at, onTop } from './support/find'
import { openPage } from './support/inside'
import { readToast } from './support/toasts'
import { useTown } from './support/town'

const town = useTown()

test('somebody proves their name and face: refused, expired, cancelled, not recognised, passed', async () => {
  const [ann, bo] = await Promise.all([town.newcomer(), town.newcomer()])
  const idNumber = `11010119900307${ann.userId.slice(-3)}X`
  town.expectErrors(/基础实名认证失败/)
  await openPage(ann, '/companion/onboarding')
  await openPage(ann, '/companion/onboarding/real-person-auth')
  const page = ann.locator(onTop('/companion/onboarding/real-person-auth'))
  const start = page.locator(at('companion_onboarding_real_person_auth_start_button'))
  const status = page.locator(at('companion_onboarding_real_person_auth_status_text'))
  const number = ann.locator(at('companion_onboarding_real_id_card_input'))

  await ann.fill(at('companion_onboarding_real_name_input'), '安小然')
  await number.pressSequentially('1 1ax0')
  expect(await number.inputValue()).toBe('11x')
  await number.fill('110101201503071234')
  await start.tap()
  await readToast(ann, '基础实名认证失败')
  await number.fill(idNumber.toLowerCase())
  for (const [button, said] of [
    ['expire', '当前认证会话已失效'],
    ['cancel', '实名认证进行中'],
    ['fail', '人脸与身份信息不一致'],
  ] as const) {
    await start.tap()
    await ann.tap(at(`face_check_${button}`))
    await status.getByText(said).waitFor()
  }
  await start.tap()
  await ann.tap(at('face_check_pass'))
  await ann.waitForSelector(onTop('/companion/onboarding'))
  const entry = ann.locator(at('companion_onboarding_steps_real_person_auth_entry'))
  await entry.getByText('已完成').waitFor()

  await openPage(ann, '/settings/real-name-auth')
  await ann.getByText(`1101**********${idNumber.slice(-4)}`).waitFor()

  // Nobody else can be the same person.
  await openPage(bo, '/settings/real-name-auth')
  await bo.fill(at('real_name_auth_name_input'), '安小然')
  await bo.fill(at('real_name_auth_id_card_input'), idNumber)
  await bo.getByText('我已阅读并同意').tap()
  await bo.tap(at('real_name_auth_submit_button'))
  await bo.waitForSelector(at('real_name_auth_failure_root'))
  await bo.getByRole('button', { name: '我知道了' }).tap()
  await bo.waitForSelector(onTop('/home'))
})
