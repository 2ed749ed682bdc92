/*
 * Reads a chat bubble's pictures, stretch settings, text colour and corner images from loosely
 * typed data into records, and writes them back as plain JSON. The bubble's `fromJson` hands its
 * nested parts to their own `fromDynamic`, which gives undefined for a value that isn't a map
 * instead of failing the whole bubble. Keys of several words are accepted in camel case or snake
 * case, but `toJson` writes camel case alone. Whether the bubble has a material image decides if
 * it can be drawn, and with that which text colour applies.
 */
import { cssColor } from '../../lib_base/util/css_color'
import { isBlankRecord, record } from '../../lib_base/util/record'
import {
  isMap,
  type JsonMap,
  pick,
  readOptionalInt,
  readOptionalReal,
  readText,
  readTruth,
  strictTruth,
} from '../../lib_base/util/record_reader'

/**
 * Each edge is optional by itself, so a missing edge stays distinct from an edge of 0.
 */
interface ChatBubbleContentInsetsFields {
  readonly left?: number
  readonly top?: number
  readonly right?: number
  readonly bottom?: number
}

export class ChatBubbleContentInsets extends record<ChatBubbleContentInsetsFields>() {
  static fromDynamic(value: unknown): ChatBubbleContentInsets | undefined {
    // A ready record passes through as it is, so callers may hand over raw JSON or a record
    // without checking which.
    if (value instanceof ChatBubbleContentInsets) return value
    if (!isMap(value)) return undefined
    const insets = new ChatBubbleContentInsets({
      left: readOptionalReal(value.left),
      top: readOptionalReal(value.top),
      right: readOptionalReal(value.right),
      bottom: readOptionalReal(value.bottom),
    })
    // A map from which no edge could be read is dropped rather than kept as a record of nothing.
    return isBlankRecord(insets) ? undefined : insets
  }

  toJson() {
    const { left, top, right, bottom } = this
    // `??` keeps an edge of 0, which `||` would turn into null. The nulls keep the keys in the
    // output, since `JSON.stringify` leaves out undefined ones.
    return { left: left ?? null, top: top ?? null, right: right ?? null, bottom: bottom ?? null }
  }
}

interface ChatBubbleNinePatchConfigFields {
  /** The source pixels between which the image stretches. */
  readonly stretchXStart?: number
  /**
   * `ninePatchOf` uses the four bounds only when all are there and each start lies below its end;
   * otherwise it stretches the middle of what can be seen. So 30 to 40 counts, while 10 to 10
   * discards the vertical bounds as well.
   */
  readonly stretchXEnd?: number
  readonly stretchYStart?: number
  readonly stretchYEnd?: number
  readonly contentInsets?: ChatBubbleContentInsets
  /** How many source pixels make one logical pixel. */
  readonly sourceScale?: number
}

export class ChatBubbleNinePatchConfig extends record<ChatBubbleNinePatchConfigFields>() {
  /**
   * Gives a record even when the map holds nothing of use; `fromDynamic` is the one that turns a
   * blank result into undefined.
   */
  static fromJson(json: JsonMap): ChatBubbleNinePatchConfig {
    return new ChatBubbleNinePatchConfig({
      stretchXStart: readOptionalInt(pick(json, 'stretchXStart', 'stretch_x_start')),
      stretchXEnd: readOptionalInt(pick(json, 'stretchXEnd', 'stretch_x_end')),
      stretchYStart: readOptionalInt(pick(json, 'stretchYStart', 'stretch_y_start')),
      stretchYEnd: readOptionalInt(pick(json, 'stretchYEnd', 'stretch_y_end')),
      contentInsets: ChatBubbleContentInsets.fromDynamic(pick(json, 'contentInsets', 'content_insets')),
      sourceScale: readOptionalReal(pick(json, 'sourceScale', 'source_scale')),
    })
  }

  static fromDynamic(value: unknown): ChatBubbleNinePatchConfig | undefined {
    if (value instanceof ChatBubbleNinePatchConfig) return value
    if (!isMap(value)) return undefined
    const config = ChatBubbleNinePatchConfig.fromJson(value)
    // With undefined for a blank config, `ninePatchOf` falls back to its own scale and middle,
    // just as when no config was sent.
    return isBlankRecord(config) ? undefined : config
  }

  toJson() {
    return {
      stretchXStart: this.stretchXStart ?? null,
      stretchXEnd: this.stretchXEnd ?? null,
      stretchYStart: this.stretchYStart ?? null,
      stretchYEnd: this.stretchYEnd ?? null,
      contentInsets: this.contentInsets?.toJson() ?? null,
      sourceScale: this.sourceScale ?? null,
    }
  }
}

interface ChatBubbleCornerAnimationFields {
  /**
   * Read with true as the fallback, so addresses alone are enough to switch the images on.
   */
  readonly enabled: boolean
  readonly topLeftUrl: string
  readonly topRightUrl: string
  readonly bottomRightUrl: string
  readonly bottomLeftUrl: string
}

/** The images that lie over a bubble's four corners. */
export class ChatBubbleCornerAnimation extends record<ChatBubbleCornerAnimationFields>() {
  static fromJson(json: JsonMap): ChatBubbleCornerAnimation {
    return new ChatBubbleCornerAnimation({
      enabled: readTruth(json.enabled, true, strictTruth),
      topLeftUrl: readText(pick(json, 'topLeftUrl', 'top_left_url')),
      topRightUrl: readText(pick(json, 'topRightUrl', 'top_right_url')),
      bottomRightUrl: readText(pick(json, 'bottomRightUrl', 'bottom_right_url')),
      bottomLeftUrl: readText(pick(json, 'bottomLeftUrl', 'bottom_left_url')),
    })
  }

  static fromDynamic(value: unknown): ChatBubbleCornerAnimation | undefined {
    if (value instanceof ChatBubbleCornerAnimation) return value
    // There is no check for blankness here: an empty map still gives a record. `isUsable` tells
    // whether it has anything to show.
    return isMap(value) ? ChatBubbleCornerAnimation.fromJson(value) : undefined
  }

  /** Clockwise from the top left. */
  get urls(): readonly string[] {
    // The order is that of `chatBubbleCorners` in the layout code, so an index means the same
    // corner in both; keep the two in step.
    return [this.topLeftUrl, this.topRightUrl, this.bottomRightUrl, this.bottomLeftUrl]
  }

  get hasAnyUrl(): boolean {
    // An address of nothing but spaces counts as missing.
    return this.urls.some((url) => url.trim() !== '')
  }

  /**
   * An animation that is switched off keeps its addresses, so `hasAnyUrl` alone doesn't mean that
   * it should be shown.
   */
  get isUsable(): boolean {
    return this.enabled && this.hasAnyUrl
  }

  toJson() {
    const { enabled, topLeftUrl, topRightUrl, bottomRightUrl, bottomLeftUrl } = this
    return { enabled, topLeftUrl, topRightUrl, bottomRightUrl, bottomLeftUrl }
  }
}

interface ChatBubbleSnapshotFields {
  readonly itemId: string
  readonly name: string
  readonly previewImageUrl: string
  /**
   * This picture doesn't make the bubble drawable; `canRender` looks at the material image alone.
   */
  readonly effectImageUrl: string
  /** The nine-patch image of the bubble itself. */
  readonly chatBubbleMaterialUrl: string
  readonly ninePatchConfig?: ChatBubbleNinePatchConfig
  /** A hex colour. */
  readonly textColor: string
  readonly expireAt: string
  /**
   * Undefined when the back end sent no map for it; a record that is there may still be unusable.
   */
  readonly cornerAnimation?: ChatBubbleCornerAnimation
}

/** The chat bubble that a user wears. */
export class ChatBubbleSnapshot extends record<ChatBubbleSnapshotFields>() {
  /**
   * Doesn't judge the result: a map without any known key gives an empty bubble, which
   * `fromDynamic` filters out.
   */
  static fromJson(json: JsonMap): ChatBubbleSnapshot {
    return new ChatBubbleSnapshot({
      itemId: readText(pick(json, 'itemId', 'item_id')),
      name: readText(json.name),
      previewImageUrl: readText(pick(json, 'previewImageUrl', 'preview_image_url')),
      effectImageUrl: readText(pick(json, 'effectImageUrl', 'effect_image_url')),
      chatBubbleMaterialUrl: readText(pick(json, 'chatBubbleMaterialUrl', 'chat_bubble_material_url')),
      ninePatchConfig: ChatBubbleNinePatchConfig.fromDynamic(
        pick(json, 'ninePatchConfig', 'nine_patch_config'),
      ),
      textColor: readText(pick(json, 'textColor', 'text_color')),
      expireAt: readText(pick(json, 'expireAt', 'expire_at')),
      cornerAnimation: ChatBubbleCornerAnimation.fromDynamic(
        pick(
          json,
          'cornerAnimation',
          'corner_animation',
          'chatBubbleCornerAnimation',
          'chat_bubble_corner_animation',
        ),
      ),
    })
  }

  static fromDynamic(value: unknown): ChatBubbleSnapshot | undefined {
    if (!isMap(value)) return undefined
    // Unlike in the nested records, a ready snapshot is checked for blankness too, so an empty
    // bubble comes out as undefined in whichever form it arrived.
    const bubble = value instanceof ChatBubbleSnapshot ? value : ChatBubbleSnapshot.fromJson(value)
    return bubble.isEmpty ? undefined : bubble
  }

  get isEmpty(): boolean {
    return isBlankRecord(this)
  }

  get materialImageUrl(): string {
    // Trimmed here so that an address of mere spaces can't pass `canRender`; the field itself,
    // which `toJson` writes, stays as it is.
    return this.chatBubbleMaterialUrl.trim()
  }

  /** Without an image of its own the bubble is drawn plain. */
  get canRender(): boolean {
    return this.materialImageUrl !== ''
  }

  toJson() {
    return {
      itemId: this.itemId,
      name: this.name,
      previewImageUrl: this.previewImageUrl,
      effectImageUrl: this.effectImageUrl,
      chatBubbleMaterialUrl: this.chatBubbleMaterialUrl,
      ninePatchConfig: this.ninePatchConfig?.toJson() ?? null,
      textColor: this.textColor,
      expireAt: this.expireAt,
      cornerAnimation: this.cornerAnimation?.toJson() ?? null,
    }
  }
}

/** The colour of the text in a bubble; `plain` where the bubble can't be drawn. */
export function resolveChatBubbleTextColor(bubble: ChatBubbleSnapshot | undefined, plain: string): string {
  // A missing bubble and one without a material image both end here, so a bubble's own colour is
  // never used on a plain background.
  if (!bubble?.canRender) return plain
  const text = bubble.textColor.trim()
  // The "#" is required: "#222222" goes to `cssColor` as "222222", while a bare "222222" or an
  // empty text gives white. White also stands in when `cssColor` finds no colour.
  return (text.startsWith('#') && cssColor(text.slice(1))) || '#ffffff'
}
