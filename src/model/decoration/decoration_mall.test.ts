/*
 * Checks how the decoration mall reads what the back end sends and what it then shows. The
 * fixtures are bare maps put through `fromJson`, so a case names only the fields it is about and
 * leaves the rest to their defaults. The tests build up from the kind of a decoration, through
 * purchase options and single products, to a whole page with its preview, and end with the result
 * of an action on that page.
 */
import { expect, test } from 'vitest'
import { AvatarFrameSnapshot } from './avatar_frame_snapshot'
import { DecorationMallPageData, decorationMallActionResult } from './decoration_mall_page_data'
import { DecorationMallProduct, DecorationPurchaseOption } from './decoration_mall_product'
import { readDecorationMallTabType } from './decoration_mall_tabs'

const product = (fields: object) => DecorationMallProduct.fromJson(fields)
const page = (fields: object) => DecorationMallPageData.fromJson(fields)
/**
 * The price is a text on purpose: it must still be read as a number of diamonds, shown below as
 * 680钻石.
 */
const week = { durationDays: 7, priceDiamonds: '680' }

test('a kind of decoration is known by its wire value and by its name', () => {
  // Spaces around the value are ignored. An unknown kind and a missing one both become
  // `avatarFrame`.
  const kinds = [' chat_bubble ', 'chatBubble', 'MOUNT', 'hat', undefined].map(readDecorationMallTabType)
  expect(kinds).toEqual(['chatBubble', 'chatBubble', 'mount', 'avatarFrame', 'avatarFrame'])
})

// Being permanent wins over a number of days. Without days above zero the label speaks, and
// without a label the general 限时.
test.each([
  [{ isPermanent: 1, durationDays: 7 }, '永久'],
  [week, '7天'],
  [{ durationDays: 0, label: '活动期间' }, '活动期间'],
  [{ durationDays: -3 }, '限时'],
])('one can have it for so long: %j', (option, text) => {
  expect(DecorationPurchaseOption.fromJson(option).durationText).toBe(text)
})

// After the fields come the expected tag, price text and whether it can be bought. A status label
// takes the place of the price. Both 0 and "no" make a product ineligible; without a reason it
// keeps its usual tag and price but still can't be bought.
test.each([
  ['on sale', { purchaseOptions: [week] }, '7天', '680钻石', true],
  [
    'the default is offered',
    { purchaseOptions: [week, { isPermanent: true, isDefault: true }] },
    '永久',
    '0钻石',
    true,
  ],
  ['owned', { purchaseOptions: [week], status: 'using', statusLabel: '使用中' }, '7天', '使用中', true],
  [
    'not for everybody',
    { purchaseOptions: [week], purchaseEligible: 0, purchaseDisabledReason: '榜一可得' },
    '榜一专属',
    '榜一可得',
    false,
  ],
  ['no reason given', { purchaseOptions: [week], purchaseEligible: 'no' }, '7天', '680钻石', false],
  ['a reward', { accessMode: 'reward_only', secondaryLabel: ' ' }, '奖励', '', false],
])('a product: %s', (_, fields, tagText, priceText, canBuy) => {
  const { tagText: tag, priceText: price, canBuy: isOnSale } = product(fields)
  expect([tag, price, isOnSale]).toEqual([tagText, priceText, canBuy])
})

test('a product’s pictures stand in for each other, and no video is a poster', () => {
  // The first address is a video in spite of its capitals and its query. The third is a picture,
  // because ".mp4" isn't its real ending.
  const [effectImageUrl, previewImageUrl, cardPreviewUrl] = ['https://a/vap/m.MP4?x=1', 'p.png', 'c.mp4.png']
  const mount = product({ type: 'MOUNT', effectImageUrl, cardPreviewUrl })
  expect([mount.stagePreviewAssetUrl, mount.previewPosterUrl]).toEqual([effectImageUrl, cardPreviewUrl])
  expect(mount.previewEffectResource).toMatchObject({ format: 'vapMp4', fallbackImageUrl: cardPreviewUrl })
  expect(product({ type: 'MOUNT', effectResource: 'm.svga' }).previewEffectResource.isValid).toBe(false)
  // The same video can't be the stage picture of a bubble, so the preview image steps in. Without
  // a material image there is no bubble to preview.
  const bubble = product({ type: 'CHAT_BUBBLE', effectImageUrl, previewImageUrl })
  expect([bubble.stagePreviewAssetUrl, bubble.chatBubblePreview]).toEqual([previewImageUrl, undefined])
  // Spreading a product into a map and reading it again serves as a copy with one field changed.
  expect(product({ ...bubble, chatBubbleMaterialUrl: 'm.webp' }).chatBubblePreview?.canRender).toBe(true)
})

test('a page that says little has all tabs, and shows what the user wears', () => {
  // The status `USING` is what marks this item as the one the user wears; the item before it in
  // the list has none.
  const frame = {
    itemId: 'f',
    name: '月光',
    effectImageUrl: 'f.png',
    status: 'USING',
    purchaseOptions: [week],
  }
  // An empty list of types brings all four tabs, the stray "x" among the items is skipped, and a
  // missing balance stays undefined rather than turning into 0.
  const { types, preview, balanceDiamonds } = page({ types: [], items: [{ itemId: 'a' }, 'x', frame] })
  expect([types.map(({ label }) => label).join(), balanceDiamonds]).toEqual([
    '头像框,消息框,入场横幅,坐骑',
    undefined,
  ])
  expect(preview).toMatchObject({ title: '装扮商城', avatarFrame: { name: '月光', effectImageUrl: 'f.png' } })
  expect(preview.scenePayload).toMatchObject({ stagePreviewAssetUrl: 'f.png', statusText: '7天' })
  // Taking the frame off leaves an empty record, not undefined. The stage keeps its picture, but
  // the status text goes.
  expect(preview.withoutEquippedDecoration('avatarFrame')).toMatchObject({
    title: '头像框预览',
    avatarFrame: { isEmpty: true },
    scenePayload: { stagePreviewAssetUrl: 'f.png', statusText: '' },
  })
  // A tab may come as a bare wire value or as a map. A label that was sent wins, and a missing
  // description is filled in.
  expect(page({ types: ['MOUNT', { value: 'chatBubble', label: '气泡' }] }).types).toMatchObject([
    { type: 'mount', label: '坐骑' },
    { type: 'chatBubble', label: '气泡', description: '聊天更有氛围' },
  ])
  // Stray entries within a list are tolerated, but a value that should be a list and isn't makes
  // the whole page fail, in nested fields too.
  expect(() => page({ items: 'none' })).toThrow()
  expect(() => page({ items: [{ purchaseOptions: {} }] })).toThrow()
})

test('on the stage a product takes the place of what the user wears, as far as it has something to show', () => {
  const worn = { itemId: 'a', type: 'CHAT_BUBBLE', status: 'USING', chatBubbleMaterialUrl: 'a.webp' }
  const { preview } = page({ selectedType: 'CHAT_BUBBLE', items: [{ ...worn, textColor: '#111111' }] })
  const other = product({ type: 'CHAT_BUBBLE', name: '汽水', textColor: '#222222', previewImageUrl: 'p.png' })
  const shown = preview.showing(other)
  expect(shown).toMatchObject({ title: '汽水', scenePayload: { stagePreviewAssetUrl: 'p.png' } })
  // The other bubble has no material image, so the worn one's is kept, while the text colour is
  // already the other's.
  expect(shown.bubbleOf(other)).toMatchObject({ materialImageUrl: 'a.webp', textColor: '#222222' })
  const drawn = product({ ...other, chatBubbleMaterialUrl: 'b.webp' })
  // With a material image of its own, the product does replace the worn picture.
  expect(preview.showing(drawn).bubbleOf(drawn).materialImageUrl).toBe('b.webp')

  // The frame is made from a bare address. A product with no pictures must not blank it out.
  const framed = preview.copyWith({ avatarFrame: AvatarFrameSnapshot.fromDynamic('f.png') })
  expect(framed.showing(product({ name: '空' })).avatarFrame.displayImageUrl).toBe('f.png')
})

test('an action tells what the user wears from then on', () => {
  const item = { itemId: 'b', type: 'CHAT_BUBBLE', status: 'USING', chatBubbleMaterialUrl: 'm.webp' }
  const worn = page({ selectedType: 'CHAT_BUBBLE', balanceDiamonds: 5, items: [item] })
  // Whether the item is in use is found by comparing its id with that of the bubble worn on the
  // page.
  expect(decorationMallActionResult(worn, 'chatBubble', 'b')).toMatchObject({
    balanceDiamonds: 5,
    isUsing: true,
    chatBubble: { itemId: 'b', materialImageUrl: 'm.webp' },
  })
  // For an id that isn't worn the result says nothing of a bubble, so what is worn can't be
  // mistaken for the item acted on.
  expect(decorationMallActionResult(worn, 'chatBubble', 'other')).toEqual({
    balanceDiamonds: 5,
    isUsing: false,
  })
  // Without an id the result holds an empty bubble instead of none, which sets this case apart
  // from the one above.
  expect(decorationMallActionResult(worn, 'chatBubble').chatBubble?.isEmpty).toBe(true)
})
