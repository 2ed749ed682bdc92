/*
 * Checks how a bubble's picture is cut for stretching and how far a corner picture moves to touch
 * its corner. Both work from the bounds of what can be seen, given here by hand in the picture's
 * pixels.
 */
import { expect, test } from 'vitest'
import { type ChatBubbleCornerPosition, cornerShift, ninePatchOf } from './chat_bubble_layout'
import { ChatBubbleNinePatchConfig } from './chat_bubble_snapshot'

const whole = { left: 0, top: 0, right: 150, bottom: 90 }

/**
 * Adding 0 turns -0 into 0, which `toEqual` would tell apart.
 */
const round = (values: object) => Object.values(values).map((value) => Math.round(value * 100) / 100 + 0)

// Caps are left, top, right, bottom. By itself the middle is 2 pixels wide, 74 to 76 of 150, and
// 74 / 3 = 24.67. A scale of 0 counts as 1, hence the bare 74.
test.each([
  ['by itself in the middle', whole, undefined, [24.67, 14.67, 24.67, 14.67]],
  ['within what can be seen', { ...whole, left: 10, top: 6 }, undefined, [23, 13.67, 23, 13.67]],
  ['as the design says', whole, [30, 40, 20, 30, 2], [15, 10, 55, 30]],
  ['by itself when the design makes no sense', whole, [10, 10, 20, 30, 0], [74, 44, 74, 44]],
  ['in the part that can be seen', whole, [100, 999, -5, 30, 1], [100, 0, 0, 60]],
])('a bubble stretches %s', (_, visible, given, caps) => {
  const [stretchXStart, stretchXEnd, stretchYStart, stretchYEnd, sourceScale] = given ?? []
  const config = { stretchXStart, stretchXEnd, stretchYStart, stretchYEnd, sourceScale }
  const ninePatch = ninePatchOf(visible, given && new ChatBubbleNinePatchConfig(config))
  expect(round(ninePatch?.caps ?? {})).toEqual(caps)
})

test('a bubble whose middle can’t be seen doesn’t stretch', () => {
  // Both 200 and 210 are clamped to the right edge at 150, which leaves no width to stretch.
  const config = { stretchXStart: 200, stretchXEnd: 210, stretchYStart: 0, stretchYEnd: 9 }
  expect(ninePatchOf(whole, new ChatBubbleNinePatchConfig(config))).toBeUndefined()
})

test.each<[ChatBubbleCornerPosition, number[]]>([
  ['top_left', [-0.1, -0.3]],
  ['top_right', [0, -0.3]],
  ['bottom_right', [0, 0.45]],
  ['bottom_left', [-0.1, 0.45]],
])('what can be seen of the picture at %s touches the corner', (corner, shift) => {
  // The picture sits in a square of 100 with 25 free above it, so the top moves by -(25 + 5) / 100
  // = -0.3.
  const visible = { left: 10, top: 5, right: 100, bottom: 30 }
  expect(round(cornerShift({ width: 100, height: 50 }, visible, corner))).toEqual(shift)
})
