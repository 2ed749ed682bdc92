/*
 * Pins down how frames, bubbles, corner animations and stretch values are read from loose input,
 * and which text colour a bubble ends up with. The cases dwell on the border between missing,
 * empty and unreadable values.
 */
import { expect, test } from 'vitest'
import { AvatarFrameSnapshot } from './avatar_frame_snapshot'
import {
  ChatBubbleCornerAnimation,
  ChatBubbleNinePatchConfig,
  ChatBubbleSnapshot,
  resolveChatBubbleTextColor,
} from './chat_bubble_snapshot'

// A null lets the next key speak, but an empty text counts as an answer and ends the search among
// the effect keys. The preview image still helps when the effect address is blank.
test.each([
  ['a bare address', ' https://a/f.png ', 'https://a/f.png'],
  ['a blank text', '  ', undefined],
  ['an older key behind a null', { effect_image_url: null, avatarFrameUrl: 'x' }, 'x'],
  ['an empty text, which hides the older key', { effectImageUrl: '', avatarFrameUrl: 'x' }, undefined],
  ['a preview alone', { effectImageUrl: ' ', previewImageUrl: 'p' }, 'p'],
  ['a frame', AvatarFrameSnapshot.fromJson({ effectImageUrl: 'x' }), 'x'],
])('an avatar frame from %s', (_, value, address) => {
  expect(AvatarFrameSnapshot.fromDynamic(value)?.displayImageUrl).toBe(address)
})

test('a bubble counts as one when anything is in it, and is drawn only with its material', () => {
  const bubble = ChatBubbleSnapshot.fromDynamic({ cornerAnimation: {} })
  expect(bubble?.canRender).toBe(false)
  // An empty map turns the corners on, yet leaves them without anything usable.
  expect(bubble?.cornerAnimation).toMatchObject({ enabled: true, isUsable: false })
  expect([ChatBubbleSnapshot.fromDynamic({}), ChatBubbleSnapshot.fromDynamic('x')]).toEqual([
    undefined,
    undefined,
  ])
})

test('corners are off only after a clear no', () => {
  const isEnabled = (enabled: unknown) => ChatBubbleCornerAnimation.fromJson({ enabled }).enabled
  // Unclear values such as 'yes', 2 or a map leave the corners on.
  expect([undefined, null, 'yes', true, 2, {}].map(isEnabled)).toEqual(Array(6).fill(true))
  expect([' FALSE ', '0', 0, false].map(isEnabled)).toEqual(Array(4).fill(false))
})

test('stretch values are cut from numbers, never from texts', () => {
  const start = (stretchXStart: unknown) =>
    ChatBubbleNinePatchConfig.fromDynamic({ stretchXStart })?.stretchXStart
  // The number 24.9 loses its fraction, while the text '24.9' is refused as a whole.
  expect([24.9, '24', '24.9'].map(start)).toEqual([24, 24, undefined])
})

test('the text has its bubble’s colour, when that can be read', () => {
  const colourOf = (textColor: string, chatBubbleMaterialUrl = 'm') =>
    resolveChatBubbleTextColor(ChatBubbleSnapshot.fromJson({ textColor, chatBubbleMaterialUrl }), 'plain')
  // Eight digits come with the alpha in front and leave with it at the end: #80FF0000 becomes
  // #FF000080. Without the hash, or with three digits, the colour is unreadable and turns white.
  expect([' #80FF0000', '#1a2b3c', 'FF0000', '#F00'].map((colour) => colourOf(colour))).toEqual([
    '#FF000080',
    '#1a2b3c',
    '#ffffff',
    '#ffffff',
  ])
  // A blank material means no bubble is drawn, so the caller's own colour is used, not white.
  expect(colourOf('#1a2b3c', ' ')).toBe('plain')
})
