/*
 * Checks validity, display time and the wait for the player's report on overlay items, for gifts
 * as well as for entering users. The helpers build items from short effect descriptions, and one
 * table runs them through the three getters.
 */
import { expect, test } from 'vitest'
import { LiveRoomEffectResource } from './live_room_effect'
import { LiveRoomEffectOverlayItem } from './live_room_effect_overlay_item'

const effect = (url: string, durationMillis = 0) => LiveRoomEffectResource.fromJson({ url, durationMillis })
const gift = (animation: LiveRoomEffectResource) =>
  LiveRoomEffectOverlayItem.giftFullScreen('g', animation, 0)
/**
 * Starts from a gift without an animation and changes its kind, since the item has a factory for
 * gifts alone.
 */
const entry = (banner: LiveRoomEffectResource, mount: LiveRoomEffectResource) =>
  gift(LiveRoomEffectResource.empty).copyWith({
    kind: 'entryBundle',
    entryBannerResource: banner,
    mountResource: mount,
  })
/**
 * Built by the constructor, because fromJson would replace it with the shared empty resource.
 */
const blank = new LiveRoomEffectResource({ url: '  ' })

// The columns after the item are validity, milliseconds and waiting. A banner alone doesn't wait,
// even as SVGA, because the mount is the primary resource; of 2000 and 5000 the longer time
// counts.
test.each([
  ['a gift without an effect', gift(blank), false, 3600, false],
  ['a picture', gift(effect('a.gif', -5)), true, 3600, false],
  ['a picture with its time', gift(effect('a.gif', 900)), true, 900, false],
  ['a video with transparency', gift(effect('vap/a.mp4', 9000)), true, 9000, true],
  ['a banner alone', entry(effect('a.svga'), blank), true, 3200, false],
  ['a mount alone', entry(blank, effect('a.svga')), true, 3200, true],
  [
    'a mount that outlasts its banner',
    entry(effect('a.gif', 2000), effect('b.webp', 5000)),
    true,
    5000,
    false,
  ],
  ['who enters without anything', entry(blank, blank), false, 3200, false],
])('%s', (_, item, isValid, displayDurationMs, waitsForManagedPlaybackCompletion) => {
  const { isValid: valid, displayDurationMs: ms, waitsForManagedPlaybackCompletion: waits } = item
  expect([valid, ms, waits]).toEqual([isValid, displayDurationMs, waitsForManagedPlaybackCompletion])
})
