/*
 * Checks how gifts, the gift list and the sending of a gift are read from loose JSON and written
 * back. The cases feed in missing, blank, wrongly typed and duplicate values, since the readers
 * fill gaps rather than throw. Reading goes through the fromJson methods and parseSet, and writing
 * through the request's toJson, where the quantity is clamped.
 */
import { expect, test } from 'vitest'
import {
  ChatGiftItem,
  ChatGiftListResp,
  ChatGiftScene,
  SendChatGiftReq,
  SendChatGiftResp,
} from './chat_gift_models'

test('a gift says what little it knows', () => {
  const gift = ChatGiftItem.fromJson({ id: 7, name: ' ', priceDiamond: '12', type: 'special' })
  expect([gift.id, gift.displayName, gift.displayPriceText, gift.typeBadgeText]).toEqual([
    '7',
    '礼物',
    '12钻',
    '特效',
  ])
  expect(ChatGiftItem.fromJson({ type: 'NORMAL' }).shouldShowTypeBadge).toBe(false)
})

// Whichever of the two is given, the other is filled in from it: an address alone yields an effect
// with its format, and an effect alone yields the address.
test('the effect and its address stand for each other', () => {
  const [url, format] = ['https://cdn.test/rose.svga', 'svga']
  expect(ChatGiftItem.fromJson({ animationUrl: url }).animationResource).toMatchObject({ url, format })
  expect(ChatGiftItem.fromJson({ animationResource: { url } }).animationUrl).toBe(url)
  expect(SendChatGiftResp.fromJson({ animationResource: url }).animationUrl).toBe(url)
})

// Ids are trimmed before they are compared with '', so " a " stays as "a" while " " is dropped
// along with the entry that is no object.
test('only gifts with an id are listed', () => {
  const idsOf = (data: unknown) => ChatGiftListResp.fromJson(data).gifts.map(({ id }) => id)
  expect(idsOf({ gifts: [{ id: ' a ' }, { name: 'b' }, 'c', { id: ' ' }] })).toEqual(['a'])
  expect([idsOf({ gifts: 'none' }), idsOf('none')]).toEqual([[], []])
})

// Inside a list, '' and null both become OUTSIDE_ROOM and then collapse into one. A lone blank
// value means no scenes at all.
test.each([
  [
    ['voice_room', '', null, 'VOICE_ROOM'],
    ['VOICE_ROOM', 'OUTSIDE_ROOM'],
  ],
  [' voice_room ', ['VOICE_ROOM']],
  ['', []],
  [undefined, []],
])('the scenes of %j', (value, scenes) => {
  expect(ChatGiftScene.parseSet(value)).toEqual(scenes)
})

test.each([
  [9, 5],
  [0, 1],
  [3, 3],
])('%d gifts are sent as %d', (quantity, sent) => {
  const request = new SendChatGiftReq({
    giftId: ' g ',
    receiverId: 'u',
    quantity,
    giftScene: '',
    sourceScene: 'CHAT',
    sourceId: 'u',
    clientRequestId: 'r',
  })
  expect(request.toJson()).toMatchObject({ giftId: 'g', quantity: sent, giftScene: 'OUTSIDE_ROOM' })
})

// Only a clear no counts as failure. A balance of "0" must stay apart from a missing one, or an
// empty purse would look unknown.
test('a reply succeeds unless it says no, and one without a balance tells none', () => {
  for (const success of [false, 'False', ' 0 ', 0]) {
    expect(SendChatGiftResp.fromJson({ success }).success, String(success)).toBe(false)
  }
  const empty = SendChatGiftResp.fromJson('')
  expect([empty.success, empty.remainingDiamonds]).toEqual([true, undefined])
  expect(SendChatGiftResp.fromJson({ success: null, remainingDiamonds: '0' }).remainingDiamonds).toBe(0)
})
