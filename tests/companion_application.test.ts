import { expect, test } from 'vitest'
import { IntroQuiz } from '../sandbox/companions/intro_quiz'
import { Reviewer } from '../sandbox/companions/reviewer'
import { RealPeople } from '../sandbox/verification/real_people'
import { at, onTop } from './support/find'
import { openPage } from './support/inside'
import { recordVoice } from './support/own_media'
import { readToast } from './support/toasts'
import { useTown } from './support/town'

const town = useTown()
const introduction = '睡不着的时候可以来找我，听你讲今天发生的事，也给你讲我的，聊到你困了为止。'

test('a newcomer applies, mends what the reviewer refuses, becomes a companion and is booked', async () => {
  const { sandbox } = town
  const [ann, bo] = await Promise.all([town.newcomer({ nickname: '小北' }), town.resident()])
  const nickname = `晚安${ann.userId}`
  const mobile = `139${ann.userId.padStart(8, '0')}`
  const { rules } = sandbox.service(Reviewer)
  const profile = at('companion_onboarding_profile_start_button')
  const next = at('companion_onboarding_personal_profile_next_button')
  const submit = at('companion_onboarding_submit_button')
  const text = at('companion_onboarding_skill_intro_input')
  const openSteps = async () => {
    await ann.getByRole('button', { name: '成为陪玩师', exact: true }).tap()
    await ann.waitForSelector(onTop('/companion/onboarding'))
  }
  const leaveSteps = async () => {
    await ann.goBack()
    await ann.waitForSelector(onTop('/home'))
  }
  rules.value = { reviewAfterSeconds: 60 }
  sandbox.service(IntroQuiz).pass(ann.userId)
  sandbox.service(RealPeople).prove(ann.userId)
  await ann.tap(at('bottom_tab_我的'))
  await ann.getByRole('button', { name: '成为陪玩师', exact: true }).tap()
  await ann.tap(at('companion_onboarding_intro_agreement'))
  await ann.tap(at('companion_onboarding_intro_primary_button'))

  await ann.tap(profile)
  await ann.fill(at('companion_onboarding_nickname_input'), nickname)
  await ann.tap(next)
  await readToast(ann, '请先绑定手机号')
  await ann.tap(at('companion_onboarding_personal_bind_button'))
  await ann.fill(at('companion_onboarding_bind_mobile_input'), mobile)
  await ann.tap(at('companion_onboarding_send_code_button'))
  const [code = ''] = await town.printed(new RegExp(`${mobile}：验证码 (\\d{4})`))
  // The field is emptied for a new code.
  await ann.getByText('后重新获取').waitFor()
  await ann.fill(at('companion_onboarding_bind_code_input'), code)
  await ann.tap(at('companion_onboarding_confirm_bind_button'))
  await ann.getByText(`已绑定手机号：${mobile}`).waitFor()
  await ann.tap(next)

  await ann.waitForSelector(onTop('/companion/onboarding/profile'))
  await ann.getByRole('radio', { name: '甜美音' }).tap()
  await ann.getByRole('radio', { name: '29钻', exact: true }).tap()
  await ann.fill(text, `驳回${introduction}`)
  await recordVoice(ann, 'companion_onboarding_voice_entry')
  await ann.getByText(/录制完成，([789]|1[0-5])秒/).waitFor()
  // What was filled in survives the end of the app.
  await ann.reload()
  await ann.tap(at('bottom_tab_我的'))
  await openSteps()
  await ann.tap(profile)
  await expect.poll(() => ann.inputValue(at('companion_onboarding_nickname_input'))).toBe(nickname)
  await ann.tap(next)
  await ann.getByText(/录制完成，([789]|1[0-5])秒/).waitFor()
  await expect.poll(() => ann.inputValue(text)).toBe(`驳回${introduction}`)
  await ann.tap(submit)
  await ann.waitForSelector(onTop('/companion/onboarding'))
  await ann.getByText('审核中，请等待，预计 60秒内 完成').waitFor()

  // The news of the refusal lead back to the steps.
  rules.value = { reviewAfterSeconds: 0 }
  await leaveSteps()
  await ann.tap(at('bottom_tab_聊天'))
  await ann.tap(at('conversation_item_4:VT_SYS_001'))
  await ann.getByRole('button', { name: '去修改' }).tap()
  await ann.getByText('审核未通过：内容不符合平台规范，请修改后重新提交').waitFor()
  await ann.tap(profile)
  await ann.getByText('驳回原因：内容不符合平台规范，请修改后重新提交').waitFor()
  await ann.tap(next)
  await ann.waitForSelector(onTop('/companion/onboarding/profile'))
  await expect.poll(() => ann.inputValue(text)).toBe(`驳回${introduction}`)
  await ann.fill(text, introduction)
  await ann.getByRole('button', { name: '重新提交' }).tap()
  await ann.getByText('审核已通过，已经开通陪玩师资格').waitFor()

  await ann.goBack()
  await leaveSteps()
  await ann.tap(at('bottom_tab_我的'))
  await ann.tap(at('profile_switch_button'))
  await ann.getByRole('dialog').getByRole('button', { name: '切换' }).tap()
  await ann.waitForSelector(at('profile_menu_技能'))

  await openPage(bo, '/companion/space', { userId: ann.userId, initialTab: 'skill' })
  await bo.getByText(introduction).waitFor()
  await bo.tap(at('companion_space_order'))
  await bo.locator(at('order_confirm_pay_amount')).getByText('29', { exact: true }).waitFor()
  await bo.tap(at('order_confirm_primary_button'))
  await bo.waitForSelector(onTop('/orders/detail'))
})
