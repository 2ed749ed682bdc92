import { isBlankRecord, record } from '../../lib_base/util/record'
import { isMap, type JsonMap, pick, readText } from '../../lib_base/util/record_reader'

interface AvatarFrameSnapshotFields {
  readonly itemId: string
  readonly name: string
  readonly previewImageUrl: string
  /** The frame as it is drawn around avatars. */
  readonly effectImageUrl: string
  /** As the back end sends it. */
  readonly expireAt: string
}

/** The avatar frame that a user wears. */
export class AvatarFrameSnapshot extends record<AvatarFrameSnapshotFields>() {
  static fromJson(json: JsonMap): AvatarFrameSnapshot {
    return new AvatarFrameSnapshot({
      itemId: readText(pick(json, 'itemId', 'item_id')),
      name: readText(json.name),
      previewImageUrl: readText(pick(json, 'previewImageUrl', 'preview_image_url')),
      effectImageUrl: readText(
        pick(json, 'effectImageUrl', 'effect_image_url', 'avatarFrameUrl', 'avatar_frame_url'),
      ),
      expireAt: readText(pick(json, 'expireAt', 'expire_at')),
    })
  }

  /** A frame from a map or from a bare image address; none when nothing is in it. */
  static fromDynamic(value: unknown): AvatarFrameSnapshot | undefined {
    const frame =
      value instanceof AvatarFrameSnapshot
        ? value
        : AvatarFrameSnapshot.fromJson(isMap(value) ? value : { effectImageUrl: value })
    return frame.isEmpty ? undefined : frame
  }

  static readDisplayUrl(value: unknown): string {
    return AvatarFrameSnapshot.fromDynamic(value)?.displayImageUrl ?? ''
  }

  get isEmpty(): boolean {
    return isBlankRecord(this)
  }

  get displayImageUrl(): string {
    return this.effectImageUrl.trim() || this.previewImageUrl.trim()
  }

  toJson() {
    const { itemId, name, previewImageUrl, effectImageUrl, expireAt } = this
    return { itemId, name, previewImageUrl, effectImageUrl, expireAt }
  }
}
