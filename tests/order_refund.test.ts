import { expect, test } from 'vitest'
import { Companions } from '../sandbox/companions/companions'
import { Checkout } from '../sandbox/orders/checkout'
import { Orders } from '../sandbox/orders/orders'
import { Diamonds } from '../sandbox/wallet/diamonds'
import { at, onTop } from './support/find'
import { openLink } from './support/inside'
import { loseAnswers } from './support/lose_answers'
import { readToast } from './support/toasts'
import { type Resident, useTown } from './support/town'

const town = useTown()

const picture = (name: string) => ({
  name,
  mimeType: 'image/png',
  buffer: Buffer.from(
    'iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAYAAAAfFcSJAAAADUlEQVR42mNk+M9QDwADhgGAWjR9awAAAABJRU5ErkJggg==',
    'base64',
  ),
})

/** Two people with an order between them that is being served, both looking at it. */
async function serving() {
  const [ann, bo] = await Promise.all([town.resident(), town.resident()])
  const [skill] = town.sandbox.service(Companions).publishedSkillsOf(bo.userId)
  const serviceItemId = skill?.published.serviceItems[0]?.id ?? ''
  const wish = { companionSkillId: skill?.id ?? '', serviceItemId, quantity: 2, couponId: '' }
  const { id } = town.sandbox.service(Checkout).place(ann.userId, wish, 'once')
  const path = `/orders/detail?serviceOrderId=${id}`
  await Promise.all([openLink(ann, path), openLink(bo, path)])
  await act(bo, 'accept')
  return { ann, bo, skill }
}

const act = (phone: Resident, action: string) => phone.tap(at(`service_order_detail_action_${action}`))

async function fillIn(phone: Resident, form: 'apply' | 'reject', reason: string, words: string) {
  const key = (part: string) => at(`order_refund_${form}_${part}`)
  await phone.tap(key('reason_card'))
  await phone.tap(key(`reason_${reason}`))
  await phone.tap(key('reason_confirm'))
  await phone.fill(key('description_field'), words)
  const chooser = phone.waitForEvent('filechooser')
  await phone.tap(key('add_image'))
  await (await chooser).setFiles(picture(`${form}.png`))
  await phone.tap(at('media_sheet_confirm_button'))
  await phone.waitForSelector(key('image_0'))
  await phone.tap(key('submit'))
}

test('a refund is asked for with pictures, refused with others, and given back by customer service', async () => {
  const { ann, bo } = await serving()
  const diamonds = town.sandbox.service(Diamonds)
  const before = diamonds.balance(ann.userId)

  await act(ann, 'refund')
  await ann.tap(at('order_refund_apply_confirm_dialog_right_button'))
  const amount = Number(await ann.textContent(at('order_refund_apply_amount_text')))
  await fillIn(ann, 'apply', '陪玩师没有回复', '等了一个小时。')
  await ann.getByText('等待陪玩师确认').waitFor()

  await act(bo, 'refund_detail')
  await bo.getByText(/剩余 (24 小时 0|23 小时 5\d) 分/).waitFor()
  await bo.tap(at('order_refund_detail_reject_button'))
  await bo.tap(at('order_refund_detail_dialog_right_button'))
  await fillIn(bo, 'reject', '已服务完毕', '已经玩了两局。')
  await bo.getByText('已拒绝退款请求').waitFor()

  await ann.getByText('已经玩了两局。').waitFor()
  await ann.tap(at('order_refund_detail_reject-image-0'))
  await ann.waitForSelector(onTop('/common/image-preview'))
  await ann.goBack()
  await ann.tap(at('order_refund_detail_support_button'))
  await ann.waitForSelector(onTop('/settings/customer-service'))
  await ann.goBack()
  expect(diamonds.balance(ann.userId)).toBe(before)

  const desk = await ann.context().newPage()
  await desk.goto(`http://localhost:${town.port}/desk/refunds`)
  await desk.getByRole('button', { name: '退款给买家' }).click()
  const status = at('order_refund_detail_status_title')
  await Promise.all([ann, bo].map((phone) => phone.locator(status).getByText('退款成功').waitFor()))
  expect([amount > 0, diamonds.balance(ann.userId)]).toEqual([true, before + amount])
  await ann.goBack()
  await ann.locator(at('service_order_detail_status')).getByText('已退款').waitFor()
})

test('both sides say how it was; the buyer thinks again, and the companion’s space shows it', async () => {
  const { ann, bo, skill } = await serving()
  await act(bo, 'request_complete')
  await act(ann, 'confirm_complete')

  await act(ann, 'review')
  await ann.tap(at('order_center_review_star_4'))
  await ann.fill(at('order_center_review_content'), '很会带人。')
  await ann.getByRole('button', { name: '有耐心' }).tap()
  await ann.tap(at('order_center_review_confirm'))
  // The buyer’s review gets a button beside this one, which then rests for a moment.
  await bo.waitForSelector(at('service_order_detail_action_view_review'))
  await act(bo, 'review')
  await bo.tap(at('order_center_review_like'))
  await bo.tap(at('order_center_review_confirm'))

  await act(ann, 'view_review')
  await ann.tap(at('order_center_review_detail_edit'))
  await ann.fill(at('order_center_review_content'), '很会带人，下次还来。')
  await ann.tap(at('order_center_review_confirm'))
  const order = () => town.sandbox.service(Orders).of(ann.userId, 'buyer')[0]
  await expect.poll(() => order()?.buyerReview?.isEdited).toBe(true)
  await act(bo, 'view_review')
  await bo.getByText('很会带人，下次还来。').waitFor()

  await openLink(ann, `/companion/space?userId=${bo.userId}&initialTab=skill&companionSkillId=${skill?.id}`)
  await ann.locator(at('companion_space_review_item_0')).getByText('很会带人，下次还来。').waitFor()
  expect(order()?.status).toBe('COMPLETED')
})

test('who gets no answer hears what they have done all the same', async () => {
  const { ann, bo } = await serving()
  // A message that comes while another one shows is dropped.
  const hear = async (phone: Resident, text: string) => {
    await readToast(phone, text)
    await phone.waitForSelector(at('message_bar'), { state: 'detached' })
  }
  const [{ id } = { id: '' }] = town.sandbox.service(Orders).of(ann.userId, 'buyer')
  const path = `POST /api/v1/service-orders/${id}`
  town.expectErrors(/ERR_FAILED|API 请求异常/)
  await loseAnswers(bo, `${path}/complete-request`)
  await loseAnswers(ann, `${path}/confirm-complete`, `${path}/reviews`)
  await hear(bo, '已接单')
  await act(bo, 'request_complete')
  await hear(bo, '已发起完成确认')
  await act(ann, 'confirm_complete')
  await hear(ann, '订单已完成')
  await act(ann, 'review')
  await ann.tap(at('order_center_review_confirm'))
  await hear(ann, '评价已提交')
})
