/*
 * Reads a gift's JSON into a record, words it for the chat and writes it back to JSON. fromJson
 * settles the count and the price first, because the total's default is worked out from them. The
 * getters guard again against a blank name, a count below 1 and a total of 0, so they also hold
 * for a record that was made without fromJson.
 */
import { record } from '../../lib_base/util/record'
import { type JsonMap, readInt, readText } from '../../lib_base/util/record_reader'
import { LiveRoomEffectResource } from '../media/live_room_effect'

interface ImGiftMessageFields {
  readonly giftRecordId: string
  readonly clientRequestId: string
  readonly giftId: string
  readonly giftName: string
  readonly giftIcon: string
  readonly animationUrl: string
  readonly animationResource: LiveRoomEffectResource
  readonly giftCount: number
  /** The price of one gift. */
  readonly giftPriceDiamond: number
  readonly totalPriceDiamond: number
  readonly senderId: string
  readonly senderName: string
  readonly senderAvatar: string
  readonly receiverId: string
  readonly receiverName: string
  readonly receiverAvatar: string
  readonly giftScene: string
  readonly sourceScene: string
  readonly sourceId: string
  readonly extra: string
}

/** A gift that someone sent, as its chat shows it. */
export class ImGiftMessageContent extends record<ImGiftMessageFields>() {
  static fromJson(json: JsonMap): ImGiftMessageContent {
    // The two forms of the animation fill in for each other: animationUrl is handed over here as
    // the resource's fallback, and the resource's url is the default for animationUrl below.
    const animationResource = LiveRoomEffectResource.fromJson(json.animationResource, {
      fallbackAnimationUrl: readText(json.animationUrl),
    })
    // Held between 1 and 999: 0 and -3 give 1, 5000 gives 999. The range is set only here, not by
    // toJson or the getters.
    const giftCount = Math.min(999, Math.max(1, readInt(json.giftCount, 1)))
    const giftPriceDiamond = readInt(json.giftPriceDiamond)
    return new ImGiftMessageContent({
      giftRecordId: readText(json.giftRecordId),
      clientRequestId: readText(json.clientRequestId),
      giftId: readText(json.giftId),
      giftName: readText(json.giftName, '礼物'),
      giftIcon: readText(json.giftIcon),
      animationUrl: readText(json.animationUrl, animationResource.url),
      animationResource,
      giftCount,
      giftPriceDiamond,
      totalPriceDiamond: readInt(json.totalPriceDiamond, giftPriceDiamond * giftCount),
      senderId: readText(json.senderId),
      senderName: readText(json.senderName),
      senderAvatar: readText(json.senderAvatar),
      receiverId: readText(json.receiverId),
      receiverName: readText(json.receiverName),
      receiverAvatar: readText(json.receiverAvatar),
      giftScene: readText(json.giftScene, 'OUTSIDE_ROOM'),
      sourceScene: readText(json.sourceScene),
      sourceId: readText(json.sourceId),
      extra: readText(json.extra),
    })
  }

  get displayName(): string {
    return this.giftName.trim() || '礼物'
  }

  get previewText(): string {
    return `[礼物] ${this.displayName} x${Math.max(1, this.giftCount)}`
  }

  /**
   * A stored total of 0 or less counts as not given and is worked out anew: 3 gifts at 20 show 60.
   * A positive total is shown as it is, even if it differs from price times count.
   */
  get displayTotalPriceDiamond(): number {
    return this.totalPriceDiamond > 0
      ? this.totalPriceDiamond
      : this.giftPriceDiamond * Math.max(1, this.giftCount)
  }

  /**
   * A blank clientRequestId and an invalid animationResource are left out, since spreading false
   * adds no key. The keys are the ones that fromJson reads, so a new field has to be added in both
   * places.
   */
  toJson(): JsonMap {
    const { clientRequestId, animationResource } = this
    return {
      giftRecordId: this.giftRecordId,
      ...(clientRequestId.trim() !== '' && { clientRequestId }),
      giftId: this.giftId,
      giftName: this.giftName,
      giftIcon: this.giftIcon,
      animationUrl: this.animationUrl,
      ...(animationResource.isValid && { animationResource: animationResource.toJson() }),
      giftCount: this.giftCount,
      giftPriceDiamond: this.giftPriceDiamond,
      totalPriceDiamond: this.totalPriceDiamond,
      senderId: this.senderId,
      senderName: this.senderName,
      senderAvatar: this.senderAvatar,
      receiverId: this.receiverId,
      receiverName: this.receiverName,
      receiverAvatar: this.receiverAvatar,
      giftScene: this.giftScene,
      sourceScene: this.sourceScene,
      sourceId: this.sourceId,
      extra: this.extra,
    }
  }
}
