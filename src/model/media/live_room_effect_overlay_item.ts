import { record } from '../../lib_base/util/record'
import { effectFormats } from './effect_resource'
import { LiveRoomEffectResource } from './live_room_effect'

/** Somebody enters with a banner, a mount or both; or a gift's animation fills the screen. */
export type LiveRoomEffectOverlayKind = 'entryBundle' | 'giftFullScreen'

interface LiveRoomEffectOverlayItemFields {
  readonly id: string
  readonly kind: LiveRoomEffectOverlayKind
  readonly entryBannerResource: LiveRoomEffectResource
  /** Written on the banner. */
  readonly welcomeText: string
  /** As the server wrote it. */
  readonly entryBannerTextColor: string
  readonly mountResource: LiveRoomEffectResource
  readonly animationResource: LiveRoomEffectResource
  readonly createdAtMillis: number
  /** From then on the effect isn't played any more; 0 when nothing is said of that. */
  readonly expiresAtMillis: number
}

/** One effect to play over a voice room or a chat. */
export class LiveRoomEffectOverlayItem extends record<LiveRoomEffectOverlayItemFields>() {
  static giftFullScreen(
    id: string,
    animationResource: LiveRoomEffectResource,
    createdAtMillis: number,
    { expiresAtMillis = 0 } = {},
  ): LiveRoomEffectOverlayItem {
    const { empty } = LiveRoomEffectResource
    return new LiveRoomEffectOverlayItem({
      id,
      kind: 'giftFullScreen',
      entryBannerResource: empty,
      welcomeText: '',
      entryBannerTextColor: '',
      mountResource: empty,
      animationResource,
      createdAtMillis,
      expiresAtMillis,
    })
  }

  get isValid(): boolean {
    if (this.kind === 'giftFullScreen') return this.animationResource.isValid
    return this.entryBannerResource.isValid || this.mountResource.isValid
  }

  isExpiredAt(now: number): boolean {
    return this.expiresAtMillis > 0 && now >= this.expiresAtMillis
  }

  get resources(): readonly LiveRoomEffectResource[] {
    const all = [this.entryBannerResource, this.mountResource, this.animationResource]
    return all.filter((resource) => resource.isValid)
  }

  /** What fills the screen: the mount of who enters, or the gift. */
  get primaryResource(): LiveRoomEffectResource {
    return this.kind === 'giftFullScreen' ? this.animationResource : this.mountResource
  }

  get displayDurationMs(): number {
    const longest = Math.max(0, ...this.resources.map(({ durationMs }) => durationMs))
    return longest || (this.kind === 'giftFullScreen' ? 3600 : 3200)
  }

  /** The player reports the end; otherwise the item ends after its display time. */
  get waitsForManagedPlaybackCompletion(): boolean {
    const { isValid, format } = this.primaryResource
    return isValid && effectFormats[format].tellsEnd
  }
}
