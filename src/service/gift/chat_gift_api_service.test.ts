/*
 * Checks the chat gift service over a real ApiClient with a fake HTTP layer beneath, so parsing
 * and error texts are covered as well. The cases look at how a scene is normalized, what a sent
 * gift answers, and which text a failure carries.
 */
import { expect, test } from 'vitest'
import { ApiClient } from '../../lib_base/net/api_client'
import { ApiResult } from '../../lib_base/net/api_result'
import { type FakeCall, FakeHttp } from '../../lib_base/testing/fake_http'
import { SendChatGiftReq } from '../../model/gift/chat_gift_models'
import { AppChatGiftApiService } from './chat_gift_api_service'

/**
 * Builds a fresh service for one route; `answer` gets the call and makes the reply from it.
 */
const serviceOn = (route: string, answer: (call: FakeCall) => unknown) =>
  new AppChatGiftApiService(new ApiClient(new FakeHttp().on(route, answer)))

const request = new SendChatGiftReq({
  giftId: 'rose',
  receiverId: '2',
  quantity: 1,
  giftScene: 'OUTSIDE_ROOM',
  sourceScene: 'CHAT',
  sourceId: '2',
  clientRequestId: 'r1',
})

test.each([
  [' voice_room ', 'VOICE_ROOM'],
  [' ', 'OUTSIDE_ROOM'],
])('the gifts of "%s" are those of %s', async (scene, asked) => {
  // The fake returns the scene it was asked for as a gift id, so the result shows what was sent.
  const service = serviceOn('GET /api/v1/gift/list', ({ query }) => ({ gifts: [{ id: query.scene }] }))
  expect((await service.fetchGiftList(scene)).map(({ id }) => id)).toEqual([asked])
})

// A reply with its own text keeps it; code 0 without data or text falls back to the service's.
test.each([
  [new ApiResult(500, null, '礼物库维护中'), '礼物库维护中'],
  [new ApiResult(0, null, ''), '加载礼物失败'],
])('no list: %s', async (reply, message) => {
  await expect(serviceOn('GET /api/v1/gift/list', () => reply).fetchGiftList('')).rejects.toThrow(message)
})

test('a sent gift tells what is left', async () => {
  const service = serviceOn('POST /api/v1/gift/send', ({ body }) => ({
    remainingDiamonds: 10 - Number(body.quantity),
  }))
  expect((await service.sendGift(request.copyWith({ quantity: 9 }))).remainingDiamonds).toBe(5)
})

// Code 0 alone is not enough: a `success` of '0' must reject too.
test.each([
  [new ApiResult(0, { success: '0' }), '送礼失败，请稍后重试'],
  [new ApiResult(402, null, '钻石余额不足'), '钻石余额不足'],
])('a gift that was not sent is a failure: %s', async (reply, message) => {
  await expect(serviceOn('POST /api/v1/gift/send', () => reply).sendGift(request)).rejects.toThrow(message)
})
