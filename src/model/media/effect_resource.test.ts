/*
 * Pins down how effects are read from addresses and objects: which format wins, when the search
 * for an address stops, how play times are scaled and what is written back. The last test follows
 * the same reading through the bundle of a room event. Where toBe is used with an empty value, the
 * shared instance itself is expected, not merely an equal one.
 */
import { expect, test } from 'vitest'
import { EffectResource } from './effect_resource'
import { LiveRoomEffectBundle, LiveRoomEffectResource } from './live_room_effect'

test('the address decides the format when none is given', () => {
  // Only the lower-cased path counts, so 'vap' in the host or the query doesn't make a VAP video,
  // and a '.png' after the # is ignored.
  const formats = {
    '  https://cdn.test/rose.svga ': 'svga',
    'https://cdn.test/vap/rocket.mp4': 'vapMp4',
    'https://vap.test/rocket.mp4': 'mp4',
    'https://cdn.test/ROCKET.MP4?kind=vap': 'mp4',
    'assets/effects/crown.json': 'lottie',
    'https://cdn.test/a.webp#x.png': 'webp',
    'https://cdn.test/photo.HEIC': 'image',
    'https://cdn.test/photo': 'unknown',
  }
  for (const [url, format] of Object.entries(formats)) {
    expect(EffectResource.fromJson(url), url).toMatchObject({ url: url.trim(), format })
  }
})

test('a given format holds over the address, also when nobody knows it', () => {
  const formatOf = (format: unknown, url = 'https://cdn.test/a.png') =>
    EffectResource.fromJson({ url, format }).format
  // The order of the names decides: 'alpha_vap' meets VAP before ALPHA, 'alpha_mp4' meets ALPHA
  // before MP4, and 'image/gif' meets GIF before IMAGE. 'custom' stays unknown although the
  // address ends in .png.
  expect(
    ['vap-mp4', 'alpha_vap', 'alpha_mp4', 'image/gif', 'video/mp4', 'application/json', 'custom'].map(
      (name) => formatOf(name),
    ),
  ).toEqual(['vapMp4', 'vapMp4', 'unknown', 'gif', 'mp4', 'lottie', 'unknown'])
  expect(formatOf('')).toBe('image')
  expect(formatOf(null)).toBe('image')
})

test('an address key that is present but empty ends the search', () => {
  // The null under url is found first, so resourceUrl is never looked at; only the caller's
  // fallback can still help.
  const source = { url: null, resourceUrl: 'https://cdn.test/a.svga' }
  expect(EffectResource.fromJson(source)).toBe(EffectResource.empty)
  const fallbackAnimationUrl = ' https://cdn.test/b.gif '
  for (const given of [source, '', undefined, 7, []]) {
    expect(EffectResource.fromJson(given, { fallbackAnimationUrl })).toMatchObject({
      url: 'https://cdn.test/b.gif',
      format: 'gif',
    })
  }
})

// A bare number up to 120 means seconds, and from 121 on milliseconds. The text '3' is no number,
// so it skips that rule and stays 3 ms. Named units go before the bare duration, and milliseconds
// before seconds.
test.each([
  [{ duration: 3 }, 3000],
  [{ duration: 120 }, 120_000],
  [{ duration: 121 }, 121],
  [{ duration: 2.5 }, 2500],
  [{ duration: '3' }, 3],
  [{ durationSeconds: 2, duration: 9 }, 2000],
  [{ durationMillis: 700, durationSeconds: 2 }, 700],
  [{ duration: -5 }, 0],
])('the play time of %j is %d ms', (source, expected) => {
  expect(EffectResource.fromJson({ url: 'a.svga', ...source }).durationMs).toBe(expected)
})

test('what is written reads back as the same effect', () => {
  const svga = EffectResource.fromJson({
    url: 'a.svga',
    width: '750.5',
    height: 1334,
    cacheKey: '  ',
    audio_enabled: 'Yes',
    is_cached: 1,
  })
  // The width, the blank cache key and the unknown play time are left out, while the two flags are
  // written even when false.
  expect(svga.toJson()).toEqual({
    url: 'a.svga',
    format: 'SVGA',
    height: 1334,
    cached: true,
    soundEnabled: true,
  })
  expect(EffectResource.fromJson(svga.toJson()).toJson()).toEqual(svga.toJson())
  const silent = EffectResource.fromJson({ url: 'a.json', soundEnabled: 'yes' })
  // A Lottie file has no sound, whatever the source asks for.
  expect(silent.soundEnabled).toBe(false)
})

test('a room event carries its effects under many names', () => {
  const mount = LiveRoomEffectBundle.fromJson({ mount: 'https://cdn.test/car.svga' }, '')
  expect(mount.mountResource).toMatchObject({ url: 'https://cdn.test/car.svga', format: 'svga' })
  expect(mount.hasEntryBundle).toBe(true)
  expect(mount.fullScreenResource).toBe(LiveRoomEffectResource.empty)

  // The second argument is an address for the full-screen effect, and it alone makes no entry
  // bundle.
  const full = LiveRoomEffectBundle.fromJson({}, 'https://cdn.test/rocket.mp4')
  expect(full.fullScreenResource.format).toBe('mp4')
  expect(full.hasEntryBundle).toBe(false)

  const nested = LiveRoomEffectBundle.fromJson(
    {
      effect_bundle: {
        entryBanner: { textColor: '#FFD700', resource: { url: 'https://cdn.test/banner.webp' } },
        vehicle: { animation_url: 'https://cdn.test/vap/horse.mp4' },
      },
    },
    '',
  )
  expect(nested.entryBannerResource.format).toBe('webp')
  expect(nested.entryBannerTextColor).toBe('#FFD700')
  expect(nested.mountResource.format).toBe('vapMp4')
  expect(LiveRoomEffectBundle.fromJson([], ' ')).toBe(LiveRoomEffectBundle.empty)
  expect(LiveRoomEffectResource.fromEffectResource(new EffectResource({ url: '  ' }))).toBe(
    LiveRoomEffectResource.empty,
  )
})
