/*
 * Reads the effects of a voice room event out of a payload whose key names vary, and gathers them
 * into one bundle. LiveRoomEffectBundle.fromJson first finds the object that holds the parts;
 * readPart then looks up the banner and the mount in it, while the full-screen effect is read
 * directly. These parts pass through LiveRoomEffectResource.fromJson, which swaps an invalid
 * effect for the shared empty one, so a missing part is an empty resource and not undefined. The
 * key lists at the end are constants, so payloads can't be read while the module is still loading.
 */
import { asMap, isMap, type JsonMap, pickKey, readText } from '../../lib_base/util/record_reader'
import { EffectResource } from './effect_resource'

/** An effect that a voice room plays. */
export class LiveRoomEffectResource extends EffectResource {
  static override readonly empty = new LiveRoomEffectResource({})

  static override fromJson(
    source: unknown,
    options: { readonly fallbackAnimationUrl?: string } = {},
  ): LiveRoomEffectResource {
    return LiveRoomEffectResource.fromEffectResource(EffectResource.fromJson(source, options))
  }

  static fromEffectResource(resource: EffectResource): LiveRoomEffectResource {
    // An invalid resource is dropped whole, with whatever other fields it had, in favour of the
    // shared empty instance.
    return resource.isValid ? new LiveRoomEffectResource(resource) : LiveRoomEffectResource.empty
  }
}

/** The effects that one event of a voice room may carry. */
export class LiveRoomEffectBundle {
  /**
   * Built while the module loads, with defaults that read LiveRoomEffectResource.empty, so that
   * class has to stand above this one.
   */
  static readonly empty = new LiveRoomEffectBundle()

  constructor(
    /** Shown when a user enters the room. */
    readonly entryBannerResource: LiveRoomEffectResource = LiveRoomEffectResource.empty,
    /** As the server wrote it; empty when there is none. */
    readonly entryBannerTextColor: string = '',
    /** The entering user's vehicle. */
    readonly mountResource: LiveRoomEffectResource = LiveRoomEffectResource.empty,
    readonly fullScreenResource: LiveRoomEffectResource = LiveRoomEffectResource.empty,
  ) {}

  /** Reads an event's payload. The event's own animation address serves a payload that names none. */
  static fromJson(payload: unknown, animationUrl: string): LiveRoomEffectBundle {
    const event = asMap(payload)
    // Both must be lacking: an empty payload with an address still goes on, because the address
    // can serve as the full-screen effect's fallback.
    if (Object.keys(event).length === 0 && animationUrl.trim() === '') return LiveRoomEffectBundle.empty
    const nested = pickKey(event, ...bundleKeys)
    // The parts may stand in a wrapper or directly in the event. Once a wrapper is found, the keys
    // beside it are no longer looked at.
    const bundle = isMap(nested) ? nested : event

    const banner = readPart(bundle, bannerKeys)
    const mount = readPart(bundle, mountKeys)
    // The widest place comes first: the bundle, then the object around the banner, then the effect
    // itself. The short name textColor isn't looked up in the bundle, where it wouldn't say whose
    // colour it is.
    const textColor =
      pickKey(bundle, 'entryBannerTextColor', 'entry_banner_text_color') ??
      pickKey(banner.outer, 'entryBannerTextColor', 'entry_banner_text_color', 'textColor', 'text_color') ??
      pickKey(asMap(banner.source), 'textColor', 'text_color')

    return new LiveRoomEffectBundle(
      banner.resource,
      readText(textColor),
      mount.resource,
      LiveRoomEffectResource.fromJson(pickKey(bundle, ...fullScreenKeys), {
        fallbackAnimationUrl: readText(pickKey(bundle, ...fullScreenUrlKeys), animationUrl),
      }),
    )
  }

  get hasEntryBundle(): boolean {
    return this.entryBannerResource.isValid || this.mountResource.isValid
  }
}

/** A part's effect stands under its own key, or one level deeper in an object that describes the part. */
function readPart(
  bundle: JsonMap,
  keys: { readonly part: readonly string[]; readonly url: readonly string[] },
) {
  const part = pickKey(bundle, ...keys.part)
  const outer = asMap(part)
  // For { entryBanner: { textColor, effectResource } }, outer is the entryBanner object and source
  // the effectResource within. Without such an inner key the part itself is the source, even when
  // it isn't an object.
  const source = pickKey(outer, ...resourceKeys) ?? part
  const url =
    pickKey(bundle, ...keys.url) ??
    pickKey(outer, 'effectImageUrl', 'effect_image_url', 'animationUrl', 'animation_url')
  const resource = LiveRoomEffectResource.fromJson(source, { fallbackAnimationUrl: readText(url) })
  return { outer, source, resource }
}

const bundleKeys = [
  'effectBundle',
  'effect_bundle',
  'liveRoomEffectResource',
  'live_room_effect_resource',
  'liveRoomEffect',
  'live_room_effect',
]
const resourceKeys = [
  'effectResource',
  'effect_resource',
  'animationResource',
  'animation_resource',
  'resource',
]
const bannerKeys = {
  part: [
    'entryBannerResource',
    'entry_banner_resource',
    'entryBannerEffectResource',
    'entry_banner_effect_resource',
    'entranceBannerResource',
    'entrance_banner_resource',
    'bannerResource',
    'banner_resource',
    'entryBanner',
    'entry_banner',
  ],
  url: [
    'entryBannerAnimationUrl',
    'entry_banner_animation_url',
    'entranceBannerAnimationUrl',
    'entrance_banner_animation_url',
    'entryAnimationUrl',
    'entry_animation_url',
  ],
}
const mountKeys = {
  part: [
    'mountResource',
    'mount_resource',
    'mountEffectResource',
    'mount_effect_resource',
    'vehicleResource',
    'vehicle_resource',
    'rideResource',
    'ride_resource',
    'mount',
    'vehicle',
  ],
  url: [
    'mountAnimationUrl',
    'mount_animation_url',
    'vehicleAnimationUrl',
    'vehicle_animation_url',
    'rideAnimationUrl',
    'ride_animation_url',
  ],
}
/**
 * Includes the general names of resourceKeys, so that list has to be defined first.
 */
const fullScreenKeys = [
  'fullScreenResource',
  'full_screen_resource',
  'giftEffectResource',
  'gift_effect_resource',
  ...resourceKeys,
]
const fullScreenUrlKeys = ['animationUrl', 'animation_url', 'giftAnimationUrl', 'gift_animation_url']
