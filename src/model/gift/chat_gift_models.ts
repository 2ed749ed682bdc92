import { record } from '../../lib_base/util/record'
import {
  asMap,
  type JsonMap,
  readInt,
  readOptionalInt,
  readRawText,
  readRecords,
  readText,
  readTruth,
  strictTruth,
} from '../../lib_base/util/record_reader'
import { LiveRoomEffectResource } from '../media/live_room_effect'

/** Where a gift is given: "OUTSIDE_ROOM" in chats and companion spaces, "VOICE_ROOM" in voice rooms. */
export const ChatGiftScene = {
  normalize: (text: string, fallback = 'OUTSIDE_ROOM'): string => text.trim().toUpperCase() || fallback,

  /** In the order in which they came, none twice. */
  parseSet(value: unknown): readonly string[] {
    const scenes = Array.isArray(value)
      ? value.map((each) => ChatGiftScene.normalize(readRawText(each)))
      : [ChatGiftScene.normalize(readRawText(value), '')].filter((scene) => scene !== '')
    return [...new Set(scenes)]
  },
}

/** How a gift sheet lets the user say how many. */
export type ChatGiftQuantityMode = 'presetOptions'

/** What a gift's price calls for before it is sent, from the mildest to the strongest. */
export type ChatGiftRiskAction = 'none' | 'warn' | 'confirm' | 'block'

/** A gift's effect and the effect's address, which may stand beside the effect or in it. */
function readAnimation(json: JsonMap) {
  const givenUrl = readText(json.animationUrl)
  const animationResource = LiveRoomEffectResource.fromJson(json.animationResource, {
    fallbackAnimationUrl: givenUrl,
  })
  return { animationUrl: givenUrl || animationResource.url, animationResource }
}

const priceTextOf = (priceDiamond: number) => `${priceDiamond}钻`

/** A gift that can be sent. */
export class ChatGiftItem extends record<{
  readonly id: string
  readonly name: string
  readonly icon: string
  readonly animationUrl: string
  readonly animationResource: LiveRoomEffectResource
  readonly priceDiamond: number
  readonly priceText: string
  /** "NORMAL", "SPECIAL", "LIMITED" or what the back end invents next. */
  readonly type: string
  readonly availableScenes: readonly string[]
}>() {
  static fromJson(json: JsonMap): ChatGiftItem {
    const priceDiamond = readInt(json.priceDiamond)
    return new ChatGiftItem({
      id: readText(json.id),
      name: readText(json.name),
      icon: readText(json.icon),
      ...readAnimation(json),
      priceDiamond,
      priceText: readText(json.priceText, priceTextOf(priceDiamond)),
      type: readText(json.type, 'NORMAL'),
      availableScenes: ChatGiftScene.parseSet(json.availableScenes),
    })
  }

  toJson(): JsonMap {
    const { id, name, icon, animationUrl, animationResource } = this
    const { priceDiamond, priceText, type, availableScenes } = this
    return {
      id,
      name,
      icon,
      animationUrl,
      ...(animationResource.isValid && { animationResource: animationResource.toJson() }),
      priceDiamond,
      priceText,
      type,
      availableScenes,
    }
  }

  get displayName(): string {
    return this.name.trim() || '礼物'
  }

  get displayPriceText(): string {
    return this.priceText.trim() || priceTextOf(this.priceDiamond)
  }

  get normalizedType(): string {
    return this.type.trim().toUpperCase()
  }

  get typeBadgeText(): string {
    if (this.normalizedType === 'SPECIAL') return '特效'
    return this.normalizedType === 'LIMITED' ? '限定' : ''
  }

  get shouldShowTypeBadge(): boolean {
    return this.typeBadgeText !== ''
  }
}

/** The list's gifts in the server's order. One without an id can't be sent. */
export const readGifts = (list: unknown): readonly ChatGiftItem[] =>
  readRecords(list, (json) => {
    const gift = ChatGiftItem.fromJson(json)
    return gift.id === '' ? undefined : gift
  })

export class ChatGiftListResp extends record<{ readonly gifts: readonly ChatGiftItem[] }>() {
  static fromJson(data: unknown): ChatGiftListResp {
    return new ChatGiftListResp({ gifts: readGifts(asMap(data).gifts) })
  }
}

export class SendChatGiftReq extends record<{
  readonly giftId: string
  readonly receiverId: string
  readonly quantity: number
  readonly giftScene: string
  readonly sourceScene: string
  readonly sourceId: string
  /** The same for every try of one gift, so that it is paid once. */
  readonly clientRequestId: string
}>() {
  toJson(): JsonMap {
    return {
      giftId: this.giftId.trim(),
      receiverId: this.receiverId.trim(),
      quantity: Math.min(5, Math.max(1, this.quantity)),
      giftScene: ChatGiftScene.normalize(this.giftScene),
      sourceScene: this.sourceScene.trim(),
      sourceId: this.sourceId.trim(),
      clientRequestId: this.clientRequestId.trim(),
    }
  }
}

export class SendChatGiftResp extends record<{
  readonly success: boolean
  readonly recordId: string
  /** Undefined when the back end didn't tell. */
  readonly remainingDiamonds: number | undefined
  readonly animationUrl: string
  readonly animationResource: LiveRoomEffectResource
  readonly riskTip: string
}>() {
  static fromJson(data: unknown): SendChatGiftResp {
    const json = asMap(data)
    return new SendChatGiftResp({
      success: readTruth(json.success, true, strictTruth),
      recordId: readText(json.recordId),
      remainingDiamonds: readOptionalInt(json.remainingDiamonds),
      ...readAnimation(json),
      riskTip: readText(json.riskTip),
    })
  }
}
