/*
 * Reads decorations and their purchase options from JSON and derives the texts and previews that
 * the mall shows of them. The card and stage pictures are chosen while reading, from the raw JSON;
 * the getters then work on the finished record. Tag and price build on the default purchase option
 * and on a shared refusal text. `previewPosterUrl` supplies the still picture that
 * `previewEffectResource` puts into the effect it returns.
 */
import { by, from, int, jsonRecord, text, time, truth } from '../../lib_base/util/json_record'
import {
  firstText,
  type JsonMap,
  pick,
  readMember,
  readRecords,
  requireList,
} from '../../lib_base/util/record_reader'
import { EffectResource, effectFormats } from '../media/effect_resource'
import { AvatarFrameSnapshot } from './avatar_frame_snapshot'
import {
  ChatBubbleCornerAnimation,
  ChatBubbleNinePatchConfig,
  ChatBubbleSnapshot,
} from './chat_bubble_snapshot'
import { readDecorationMallTabType } from './decoration_mall_tabs'

/**
 * The keys are the names used in code, the values those of the back end. The type below is made of
 * the keys, so compare with 'using', not 'USING'.
 */
export const DecorationMallItemStatus = {
  notOwned: 'NOT_OWNED',
  owned: 'OWNED',
  using: 'USING',
  expired: 'EXPIRED',
} as const
export type DecorationMallItemStatus = keyof typeof DecorationMallItemStatus

export type DecorationMallActionType = 'buy' | 'equip' | 'cancel'

/** What each status means: whether the user has the product, and what they can do with it next. */
export const decorationStatuses: Readonly<
  Record<DecorationMallItemStatus, { readonly isOwned: boolean; readonly action: DecorationMallActionType }>
> = {
  notOwned: { isOwned: false, action: 'buy' },
  owned: { isOwned: true, action: 'equip' },
  using: { isOwned: true, action: 'cancel' },
  expired: { isOwned: false, action: 'buy' },
}

/** How one comes by a decoration. */
export const DecorationAccessMode = {
  purchase: 'PURCHASE',
  vipGrant: 'VIP_GRANT',
  rewardOnly: 'REWARD_ONLY',
} as const
export type DecorationAccessMode = keyof typeof DecorationAccessMode

/**
 * The last resort of `tagText`, used when a product has neither a purchase option nor a secondary
 * label.
 */
const accessTags: Readonly<Record<DecorationAccessMode, string>> = {
  purchase: '常驻',
  vipGrant: 'VIP',
  rewardOnly: '奖励',
}

/** For how long one can have a decoration, and for how much. */
export class DecorationPurchaseOption extends jsonRecord({
  optionId: text('optionId', 'option_id'),
  label: text(),
  priceDiamonds: int('priceDiamonds', 'price_diamonds'),
  /** 0 when it isn't counted in days. */
  durationDays: int('durationDays', 'duration_days'),
  isPermanent: truth('isPermanent', 'is_permanent'),
  isDefault: truth('isDefault', 'is_default'),
}) {
  /**
   * Permanent beats any number of days. Otherwise 30 days give "30天", and 0 or less gives the
   * label or, if that is empty, "限时". The result is never empty, and `tagText` relies on that.
   */
  get durationText(): string {
    if (this.isPermanent) return '永久'
    return this.durationDays > 0 ? `${this.durationDays}天` : this.label || '限时'
  }

  /**
   * A price of 0 gives "0钻石", which isn't empty, so the product's `priceText` stops there and
   * doesn't go on to the labels.
   */
  get priceText(): string {
    return `${this.priceDiamonds}钻石`
  }
}

/**
 * The values are still unread and may be missing or no text at all; `firstText` sorts that out
 * where they are used.
 */
const urls = (json: JsonMap) => ({
  card: pick(json, 'cardPreviewUrl', 'card_preview_url'),
  stage: pick(json, 'stagePreviewAssetUrl', 'stage_preview_asset_url'),
  preview: pick(json, 'previewImageUrl', 'preview_image_url'),
  effect: pick(json, 'effectImageUrl', 'effect_image_url'),
})

/**
 * Shared with the stage preview, so that both accept the same spellings.
 */
export const cornerAnimationKeys = [
  'chatBubbleCornerAnimation',
  'chat_bubble_corner_animation',
  'cornerAnimation',
  'corner_animation',
] as const

/** A decoration on sale, or one that the user has. */
export class DecorationMallProduct extends jsonRecord({
  itemId: text('itemId', 'item_id', 'id'),
  type: by(readDecorationMallTabType),
  name: text(),
  /** The best picture for a card, whatever the back end sent. */
  cardPreviewUrl: from((json) => {
    // The stage address is left out on purpose of the card's choice: card, then preview, then
    // effect.
    const { card, preview, effect } = urls(json)
    return firstText(card, preview, effect)
  }),
  /** The best picture for the stage, whatever the back end sent. */
  stagePreviewAssetUrl: from((json) => {
    const { card, stage, preview, effect } = urls(json)
    // This reader gets the raw JSON, not the finished record, so it has to read the type again.
    // With no stage address, a preview "b.png" and an effect "a.mp4", a bubble takes "b.png" and a
    // mount takes "a.mp4".
    const isBubble = readDecorationMallTabType(json.type) === 'chatBubble'
    return isBubble ? firstText(stage, preview, card, effect) : firstText(stage, effect, preview)
  }),
  previewImageUrl: text('previewImageUrl', 'preview_image_url'),
  effectImageUrl: text('effectImageUrl', 'effect_image_url'),
  chatBubbleMaterialUrl: text('chatBubbleMaterialUrl', 'chat_bubble_material_url'),
  ninePatchConfig: by(ChatBubbleNinePatchConfig.fromDynamic, 'ninePatchConfig', 'nine_patch_config'),
  textColor: text('textColor', 'text_color'),
  effectResource: from((json) =>
    EffectResource.fromJson(pick(json, 'effectResource', 'effect_resource'), {
      fallbackAnimationUrl: firstText(urls(json).effect),
    }),
  ),
  chatBubbleCornerAnimation: by(ChatBubbleCornerAnimation.fromDynamic, ...cornerAnimationKeys),
  vipLevelRequired: int('vipLevelRequired', 'vip_level_required'),
  accessMode: by(
    (value) => readMember(value, DecorationAccessMode, 'purchase', { byName: true }),
    'accessMode',
    'access_mode',
  ),
  status: by((value) => readMember(value, DecorationMallItemStatus, 'notOwned', { byName: true })),
  ownedAt: time('ownedAt', 'owned_at', 'obtainTime', 'obtain_time'),
  statusLabel: text('statusLabel', 'status_label'),
  secondaryLabel: text('secondaryLabel', 'secondary_label'),
  purchaseEligible: truth('purchaseEligible', 'purchase_eligible').or(true),
  purchaseDisabledReason: text('purchaseDisabledReason', 'purchase_disabled_reason'),
  purchaseOptions: from((json) =>
    readRecords(requireList(pick(json, 'purchaseOptions', 'purchase_options')), (option) =>
      DecorationPurchaseOption.fromJson(option),
    ),
  ),
}) {
  get defaultPurchaseOption(): DecorationPurchaseOption | undefined {
    // If several options are marked, the first wins; if none is, the first in the list counts.
    // Undefined only when the list is empty.
    return this.purchaseOptions.find(({ isDefault }) => isDefault) ?? this.purchaseOptions[0]
  }

  get canBuy(): boolean {
    // All three must hold: the user is eligible, the product is for sale rather than granted, and
    // there is an option to pay for. The status isn't asked, so a product already owned can give
    // true as well.
    return this.purchaseEligible && this.accessMode === 'purchase' && this.defaultPurchaseOption !== undefined
  }

  /** Why this user can't have it; '' when they can, or do. */
  get #refusal(): string {
    // `tagText` and `priceText` both ask this first, so the tag and the price line turn to the
    // refusal together.
    return !this.purchaseEligible && this.status === 'notOwned' ? this.purchaseDisabledReason : ''
  }

  get tagText(): string {
    if (this.#refusal) return '榜一专属'
    // A `vipGrant` product without options or secondary label ends up as "VIP"; with a default
    // option of 7 days it says "7天".
    return this.defaultPurchaseOption?.durationText ?? (this.secondaryLabel || accessTags[this.accessMode])
  }

  get priceText(): string {
    // Only a product with the status `notOwned` shows a price. For the others the option is left
    // undefined and the labels take over.
    const option = this.status === 'notOwned' ? this.defaultPurchaseOption : undefined
    return this.#refusal || option?.priceText || this.secondaryLabel || this.statusLabel
  }

  get avatarFramePreview(): AvatarFrameSnapshot | undefined {
    const { itemId, name, previewImageUrl, effectImageUrl } = this
    // Doesn't look at the type, unlike `chatBubblePreview`, so callers have to know that they hold
    // a frame.
    return AvatarFrameSnapshot.fromDynamic({ itemId, name, previewImageUrl, effectImageUrl })
  }

  /** The product's bubble; undefined when it can't be drawn. */
  get chatBubblePreview(): ChatBubbleSnapshot | undefined {
    const { itemId, name, previewImageUrl, effectImageUrl, chatBubbleMaterialUrl, textColor } = this
    const bubble = new ChatBubbleSnapshot({
      itemId,
      name,
      previewImageUrl,
      effectImageUrl,
      chatBubbleMaterialUrl,
      ninePatchConfig: this.ninePatchConfig,
      textColor,
      cornerAnimation: this.chatBubbleCornerAnimation,
      expireAt: '',
    })
    // Callers take undefined as the sign to fall back on the bubble of the scene payload.
    return this.type === 'chatBubble' && bubble.canRender ? bubble : undefined
  }

  /** A still picture, for what moves or hasn't loaded. */
  get previewPosterUrl(): string {
    const { fallbackImageUrl, thumbnailUrl } = this.effectResource
    const { cardPreviewUrl, previewImageUrl, stagePreviewAssetUrl, effectImageUrl } = this
    // The effect's own pictures go first, unfiltered; only the product's addresses are checked for
    // videos. A card "/c.mp4" with a preview "/p.png" gives "/p.png".
    const still = firstStillUrl(cardPreviewUrl, previewImageUrl, stagePreviewAssetUrl, effectImageUrl)
    return firstText(fallbackImageUrl, thumbnailUrl, still)
  }

  /** What the stage plays; the empty effect when it can't play this one. */
  get previewEffectResource(): EffectResource {
    // Without a valid resource, the plain effect address is read as one.
    const effect = this.effectResource.isValid
      ? this.effectResource
      : EffectResource.fromJson(this.effectImageUrl)
    // The format matters for mounts alone; other types play whatever is valid.
    const isPlayable = this.type !== 'mount' || effectFormats[effect.format].isForMounts
    if (!effect.isValid || !isPlayable) return EffectResource.empty
    return effect.copyWith({ fallbackImageUrl: this.previewPosterUrl })
  }
}

/** The first of the addresses that is no video; '' when there is none. */
export const firstStillUrl = (...addresses: readonly string[]): string =>
  firstText(...addresses.filter((address) => !/\.(mp4|m4v)$/i.test(pathOf(address.trim()))))

/**
 * Compares the path without the query, so "/a.mp4?v=1" still counts as a video. The base only lets
 * relative addresses be parsed and never shows in the result. What can't be parsed is checked as
 * it stands.
 */
const pathOf = (address: string): string =>
  URL.canParse(address, 'http://app') ? new URL(address, 'http://app').pathname : address
