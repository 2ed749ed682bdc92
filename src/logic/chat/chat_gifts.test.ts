/*
 * Checks that a gift is paid, shown and played once, in whatever order the answer and the back
 * end's message come, or if the answer is lost. `shop` opens a chat and puts a counter with a
 * mocked back end on it, so what the counter does can be read from the chat's rows and effects.
 * `arrive` brings a message from the back end and `lose` gives a gift that stays without an
 * answer; the request ids link the two.
 */
import { expect, test, vi } from 'vitest'
import { LostAnswer } from '../../lib_base/net/api_result'
import { toasts } from '../../lib_base/testing/toasts'
import { OwnGiftMessages } from '../../manager/gift/outside_room_gift_orders'
import { ChatGiftItem, type SendChatGiftReq, SendChatGiftResp } from '../../model/gift/chat_gift_models'
import { blockChanges } from '../../service/social/block_changes'
import { ChatGiftCounter } from './chat_gift_counter'
import { chatTown, fromAnn, textsOf } from './fake_chat_town'

const rose = ChatGiftItem.fromJson({ id: 'rose', name: '玫瑰', priceDiamond: 19, animationUrl: 'rose.svga' })

/** A back end that gives what it is told, and the message that it sends to both. */
async function shop(answer: object = { recordId: 'r1', remainingDiamonds: 62 }) {
  const town = await chatTown()
  const chat = await town.open()
  const sendGift = vi.fn(async (_: SendChatGiftReq) => SendChatGiftResp.fromJson(answer))
  // `api` stands after the town's parts, so gifts go to the mock in any case.
  const counter = new ChatGiftCounter(chat, { ...town, api: { sendGift } })
  /** Brings the back end's message of a gift: the user's own when it has a request's id, else Ann's. */
  const arrive = async (fields: {
    giftRecordId: string
    clientRequestId?: string
    animationUrl?: string
  }) => {
    const sender = fields.clientRequestId === undefined ? {} : { direction: 'send', senderUserId: 'me' }
    // `fields` comes last, so a test can take away the effect with an empty address. The count is
    // 5 whatever was asked for.
    const content = { animationUrl: 'rose.svga', giftName: '玫瑰', giftCount: 5, ...fields }
    const kind = { messageType: 'nativeCustom', messageIdentifier: 'KQ:Gift', fields: content }
    // The record serves as the message's id, so gifts with different records are different
    // messages.
    town.engine.receive(fromAnn({ ...kind, ...sender, messageUId: fields.giftRecordId }))
    await town.clock.pass(0)
  }
  const requestIds = () => sendGift.mock.calls.map(([{ clientRequestId }]) => clientRequestId)
  /** Gives a rose whose answer is lost, and waits as long as word of it may come. */
  const lose = async () => {
    // The wait for word of the gift runs on real timers, not on the town's clock, so they are
    // faked for these two seconds only.
    vi.useFakeTimers()
    sendGift.mockRejectedValueOnce(new LostAnswer(1006, '请求超时，请稍后重试'))
    // The error is caught at once, since it comes while the timers are moved on and nobody awaits
    // it yet. As a string it can be searched for its text.
    const outcome = counter.sendGift(rose, 1).catch(String)
    await vi.advanceTimersByTimeAsync(2_000)
    vi.useRealTimers()
    return outcome
  }
  return { ...town, arrive, chat, counter, lose, requestIds, sendGift }
}

test('a gift stands in the chat and plays once, whichever way the chat hears of it first', async () => {
  const { arrive, chat, counter, requestIds, users } = await shop()
  await counter.sendGift(rose, 9)
  const [key] = chat.messages.rows.map(({ stableKey }) => stableKey)
  // Nine were asked for and five given: the row shows the quantity that came back from giving, not
  // the argument. The 62 is the balance in the answer.
  expect([textsOf(chat), users.user.diamonds]).toEqual(['[礼物] 玫瑰 x5', 62])
  const { active } = chat.giftEffects
  expect(active?.animationResource.url).toBe('rose.svga')
  await arrive({ giftRecordId: 'r1', clientRequestId: requestIds()[0] })
  // The back end's message takes over the row but the key stays, so the row remains the same one
  // for the page.
  expect(chat.messages.rows.map(({ stableKey }) => stableKey)).toEqual([key])
  chat.giftEffects.complete(active?.id ?? '')
  // With the one effect completed nothing follows, so the message hasn't queued a second.
  expect(chat.giftEffects.active).toBeUndefined()
})

test('a message that is faster than the answer, and an answer without a record, play nothing twice', async () => {
  const { arrive, chat, counter, requestIds, sendGift } = await shop()
  sendGift.mockImplementationOnce(async ({ clientRequestId }) => {
    // The message comes in the middle of the request, before the counter has its answer and could
    // make a row.
    await arrive({ giftRecordId: 'r1', clientRequestId })
    return SendChatGiftResp.fromJson({ recordId: 'r1' })
  })
  await counter.sendGift(rose, 1)
  sendGift.mockResolvedValueOnce(SendChatGiftResp.fromJson({}))
  await counter.sendGift(rose, 1)
  // The answer named no record, so the request's id is all that connects this message with the
  // row.
  await arrive({ giftRecordId: 'r2', clientRequestId: requestIds()[1] })
  expect(chat.messages.rows).toHaveLength(2)
  // Two gifts were given, so two effects are completed; a third would still be active at the
  // check.
  chat.giftEffects.complete(chat.giftEffects.active?.id ?? '')
  chat.giftEffects.complete(chat.giftEffects.active?.id ?? '')
  expect(chat.giftEffects.active).toBeUndefined()
})

test('once a gift is paid nothing looks as if it weren’t; one whose answer is lost isn’t paid again', async () => {
  const { chat, counter, lose, requestIds, sendGift, users } = await shop({ recordId: 'r1' })
  expect(await lose()).toContain('请求超时')
  // Makes the step after the payment fail; the answer has to come back to the caller all the same.
  vi.spyOn(chat.messages, 'rowOf').mockImplementation(() => {
    throw new Error('no row')
  })
  const before = users.user.diamonds
  expect((await counter.sendGift(rose, 1)).recordId).toBe('r1')
  const [lost, repeated] = requestIds()
  // The second attempt carries the id of the lost one, which marks it as the same gift and not a
  // new one.
  expect([repeated, users.user.diamonds]).toEqual([lost, before])

  blockChanges.emit({ userId: 'ann', isBlocked: true })
  await expect(counter.sendGift(rose, 1)).rejects.toThrow('你已拉黑对方，无法发送消息')
  // Still two calls, the lost one and its repetition: the block stopped the third before the back
  // end.
  expect(sendGift).toHaveBeenCalledTimes(2)
})

test('a gift that arrives as a message has been given, whatever became of its answer', async () => {
  const { arrive, clock, counter, http, lose, requestIds, sendGift, session, users } = await shop()
  new OwnGiftMessages(session, users).open()
  // The balance of 7 is known to the back end alone, so seeing it later proves that the user was
  // loaded again.
  http.on('GET /api/v1/users/get-info', () => users.user.copyWith({ diamonds: 7 }).toJson())
  // The message comes later than the failure: its giver learns of it, and the next gift is another one.
  await lose()
  await arrive({ giftRecordId: 'r0', clientRequestId: requestIds()[0] })
  expect([toasts, users.user.diamonds]).toEqual([['刚才的礼物已送出'], 7])
  // The message comes earlier than the failure: nothing has failed.
  sendGift.mockImplementationOnce(async ({ clientRequestId }) => {
    // The gift is confirmed before its request fails, so the call succeeds with the record from
    // the message.
    await arrive({ giftRecordId: 'r1', clientRequestId })
    throw new LostAnswer(1006, '请求超时，请稍后重试')
  })
  expect((await counter.sendGift(rose, 1)).recordId).toBe('r1')
  await clock.pass(0)
  // Two requests with two ids: the message settled the first gift, so the next one didn't reuse
  // its id.
  expect(new Set(requestIds()).size).toBe(2)
})

test('who gets a gift on the phone of its giver reads nothing of it; its giver, back there, pays for it once', async () => {
  const { clock, counter, engine, lose, requestIds, session, users } = await shop()
  new OwnGiftMessages(session, users).open()
  await lose()
  const fields = { giftRecordId: 'r0', clientRequestId: requestIds()[0] }
  // The message carries the user's request id but comes from Ann, so it must not pass as word of
  // the user's own gift.
  engine.receive(fromAnn({ messageType: 'nativeCustom', messageIdentifier: 'KQ:Gift', fields }))
  await clock.pass(0)
  expect(toasts).toEqual([])
  await counter.sendGift(rose, 1)
  // The lost gift is still unsettled, so the next attempt repeats its id instead of starting a
  // second payment.
  expect(new Set(requestIds()).size).toBe(1)
})

test('a tap plays a gift again as often as one likes, if it has an effect', async () => {
  const { arrive, chat } = await shop()
  await arrive({ giftRecordId: 'a' })
  await arrive({ giftRecordId: 'b' })
  await arrive({ giftRecordId: 'c', animationUrl: '' })
  const { giftEffects, messages } = chat
  const [first, , plain] = messages.rows
  for (const row of [first, first, plain]) if (row) giftEffects.replay(row)
  const played: unknown[] = []
  while (giftEffects.active) {
    // The second part of an effect's id is its mode, as in `chat_gift:auto:…`.
    played.push(giftEffects.active.id.split(':')[1])
    giftEffects.complete(giftEffects.active.id)
  }
  // The first gift is playing and the second waits. Both replays go ahead of the waiting one,
  // which comes last but isn't lost.
  expect(played).toEqual(['auto', 'replay', 'replay', 'auto'])
  expect(toasts).toContain('该礼物暂无特效')
})
