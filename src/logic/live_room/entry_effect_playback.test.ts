/*
 * Plays five pairs of banner and mount on a fake clock and checks that completion comes at the
 * expected millisecond, once and with the item's id.
 */
import { expect, test, vi } from 'vitest'
import { FakeClock } from '../../lib_base/testing/fake_clock'
import { LiveRoomEffectResource } from '../../model/media/live_room_effect'
import { LiveRoomEffectOverlayItem } from '../../model/media/live_room_effect_overlay_item'
import { EntryEffectPlayback } from './entry_effect_playback'

const effect = (url: string, durationMillis = 0) => LiveRoomEffectResource.fromJson({ url, durationMillis })

/** The mount draws its first frame and ends when told; one that never does holds nobody up for ever. */
test.each([
  ['a banner alone', effect('b.gif'), effect(''), undefined, 3_200],
  ['a mount that outlasts its banner', effect('b.gif', 4_000), effect('m.svga'), 6_000, 6_000],
  ['a banner that outlasts its mount', effect('b.gif', 4_000), effect('m.svga'), 1_000, 4_000],
  ['a picture as a mount', effect(''), effect('m.webp', 5_000), undefined, 5_000],
  ['a mount without an end', effect('b.gif'), effect('m.svga'), undefined, 18_000],
])('%s', async (_, entryBannerResource, mountResource, mountEndsAt, endsAt) => {
  vi.spyOn(console, 'info').mockReturnValue()
  const clock = new FakeClock()
  const onCompleted = vi.fn()
  const item = LiveRoomEffectOverlayItem.giftFullScreen('e', effect(''), 0).copyWith({
    kind: 'entryBundle',
    entryBannerResource,
    mountResource,
  })
  const playback = new EntryEffectPlayback(item, { prepareTimeoutMs: 2_000, onCompleted, clock })
  // The second start must change nothing, as the effect is already shown.
  playback.start()
  playback.start()
  playback.mount.handleFirstFrame('e')
  // Rows without a time leave the mount running, so its end has to come from the playback itself.
  if (mountEndsAt !== undefined) clock.after(mountEndsAt, () => playback.mount.complete('e'))
  // One millisecond early nothing may have ended. With a banner of 4,000 and a mount of 1,000 that
  // is checked at 3,999, so the longer one decides.
  await clock.pass(endsAt - 1)
  expect(onCompleted).not.toHaveBeenCalled()
  await clock.pass(1)
  expect(onCompleted.mock.calls).toEqual([['e']])
  playback.close()
})
