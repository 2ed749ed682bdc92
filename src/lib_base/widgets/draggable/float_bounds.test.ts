/*
 * Checks where the window starts and where it rests after a drag. Both tables send a dock through
 * `placeOfDock`, so the clamping to the bounds is tested along with the choice of side.
 */
import { describe, expect, test } from 'vitest'
import { boundsOf, dockAt, draggableFloatDefaults, placeOfDock, startOf } from './float_bounds'

const screen = { width: 390, height: 844, safeTop: 47, safeBottom: 34 }
const pill = { width: 106, height: 36 }
const card = { width: 100, height: 160 }
const pillConfig = { ...draggableFloatDefaults, initFromTop: true, initVerticalOffset: 463, marginBottom: 96 }
const cardConfig = {
  ...draggableFloatDefaults,
  initFromTop: false,
  initVerticalOffset: 172,
  marginBottom: 24,
}

describe('the floating window', () => {
  // The pill's bounds run from 3 + 47 + 56 = 106 down to 844 - 36 - 96 - 34 = 678. At height 300
  // the card's bottom is 82, above its top, so 106 wins.
  test.each([
    ['the pill', pill, pillConfig, screen, { x: 269, y: 569 }],
    ['the card', card, cardConfig, screen, { x: 275, y: 454 }],
    ['the pill on a low screen', pill, pillConfig, { ...screen, height: 568 }, { x: 269, y: 402 }],
    ['the card on a very low screen', card, cardConfig, { ...screen, height: 300 }, { x: 275, y: 106 }],
  ])('%s starts within its bounds', (_, window, config, on, place) => {
    const bounds = boundsOf(config, window, on)
    expect(placeOfDock(startOf(config, bounds), bounds)).toEqual(place)
  })

  // At x = 142 the pill's middle is 142 + 53 = 195, exactly half of 390, and a tie goes left.
  test.each([
    [100, 300, { x: 15, y: 300 }],
    [150, 300, { x: 269, y: 300 }],
    [142, 300, { x: 15, y: 300 }],
    [100, 40, { x: 15, y: 106 }],
    [100, 760, { x: 15, y: 678 }],
  ])('let go at %i, %i it rests at the nearer side', (x, y, place) => {
    expect(placeOfDock(dockAt(x, y, pill, screen), boundsOf(pillConfig, pill, screen))).toEqual(place)
  })
})
