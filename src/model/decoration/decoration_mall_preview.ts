/*
 * Works out what the mall's stage shows and how that changes with the user's choices. `fromJson`
 * merges the answer's outer keys, its scene payload and the product in use into one complete
 * preview. `showing` and `withoutEquippedDecoration` derive new previews from that one by copying,
 * and `bubbleOf` turns the scene into a bubble to draw. The products have to be read first, since
 * `fromJson` searches them for the worn one and asks it for pictures, colours and labels.
 */
import { by, jsonRecord, text } from '../../lib_base/util/json_record'
import { record } from '../../lib_base/util/record'
import { firstText, type JsonMap, pick, readText } from '../../lib_base/util/record_reader'
import { EffectResource } from '../media/effect_resource'
import { AvatarFrameSnapshot } from './avatar_frame_snapshot'
import {
  ChatBubbleCornerAnimation,
  ChatBubbleNinePatchConfig,
  ChatBubbleSnapshot,
} from './chat_bubble_snapshot'
import { cornerAnimationKeys, type DecorationMallProduct, firstStillUrl } from './decoration_mall_product'
import { DecorationMallTabItem, type DecorationMallTabType } from './decoration_mall_tabs'

/**
 * Serves twice: as a field of the scene payload and, through `read`, on the outer answer. It has
 * to stand above the payload class, which uses it while the module loads.
 */
const corners = by(ChatBubbleCornerAnimation.fromDynamic, ...cornerAnimationKeys)
const ninePatch = by(ChatBubbleNinePatchConfig.fromDynamic, 'ninePatchConfig', 'nine_patch_config')

/** What stands on the stage: the decoration's picture or bubble, and the words around it. */
export class DecorationMallScenePreviewPayload extends jsonRecord({
  stagePreviewAssetUrl: text(
    'stagePreviewAssetUrl',
    'stage_preview_asset_url',
    'effectImageUrl',
    'effect_image_url',
  ),
  chatBubbleMaterialUrl: text('chatBubbleMaterialUrl', 'chat_bubble_material_url'),
  ninePatchConfig: ninePatch,
  textColor: text('textColor', 'text_color'),
  chatBubbleCornerAnimation: corners,
  anchorName: text('anchorName', 'anchor_name').or('主播'),
  messageText: text('messageText', 'message_text').or('今晚这套装扮很适合你。'),
  roomTitle: text('roomTitle', 'room_title').or('欢迎来到你的专属舞台'),
  statusText: text('statusText', 'status_text'),
}) {}

interface DecorationMallPreviewFields {
  readonly title: string
  readonly subtitle: string
  readonly highlightLabel: string
  /** The tab whose stage is shown. */
  readonly sceneType: DecorationMallTabType
  /**
   * Already merged with the worn product and the outer answer, so it can hold more than the back
   * end sent under this name.
   */
  readonly scenePayload: DecorationMallScenePreviewPayload
  readonly avatarUrl: string
  /** Empty when there is none. */
  readonly avatarFrame: AvatarFrameSnapshot
  /**
   * For a bubble this stays '' when the answer sends no preview image; the other types then take
   * the effect image.
   */
  readonly previewImageUrl: string
}

/**
 * One shared empty frame in place of undefined. It is an object and therefore truthy, so whether
 * there is a frame to draw has to be asked of `displayImageUrl`.
 */
const noFrame = AvatarFrameSnapshot.fromJson({})

/** What the mall's stage shows until the user selects something. */
export class DecorationMallPreviewModel extends record<DecorationMallPreviewFields>() {
  /** What the answer leaves open is taken from what the user wears. */
  static fromJson(
    json: JsonMap,
    products: readonly DecorationMallProduct[],
    sceneType: DecorationMallTabType,
  ): DecorationMallPreviewModel {
    // The type has to match as well: a mount in use must not lend its picture or label to the
    // bubble stage.
    const worn = products.find(({ type, status }) => type === sceneType && status === 'using')
    const payload = DecorationMallScenePreviewPayload.fromJson(pick(json, 'scenePayload', 'scene_payload'))
    const effectImageUrl = textOf(json, 'effectImageUrl')
    // Kept unread, because `??` below must tell a missing value from an empty one: an empty text
    // that was sent stays empty and doesn't give way to the effect image.
    const previewImageUrl = pick(json, ...keysOf('previewImageUrl'))
    // The sources rank differently from field to field. The nine patch goes by outer answer, scene
    // payload, worn product; the text colour by scene payload, worn product, outer answer; the
    // corners by outer answer, worn product, scene payload. Keep each order when changing one.
    return new DecorationMallPreviewModel({
      title: textOf(json, 'title') || '装扮商城',
      subtitle: textOf(json, 'subtitle') || '为你的主页和互动场景挑一套更有记忆点的装扮。',
      highlightLabel: textOf(json, 'highlightLabel') || '沉浸式预览',
      sceneType,
      scenePayload: payload.copyWith({
        stagePreviewAssetUrl: stageUrl(json, payload, worn, sceneType),
        chatBubbleMaterialUrl: firstText(
          payload.chatBubbleMaterialUrl,
          worn?.chatBubbleMaterialUrl,
          textOf(json, 'chatBubbleMaterialUrl'),
        ),
        ninePatchConfig: ninePatch.read(json, '') ?? payload.ninePatchConfig ?? worn?.ninePatchConfig,
        textColor: firstText(payload.textColor, worn?.textColor, textOf(json, 'textColor')),
        chatBubbleCornerAnimation:
          corners.read(json, '') ?? worn?.chatBubbleCornerAnimation ?? payload.chatBubbleCornerAnimation,
        statusText: payload.statusText || worn?.tagText,
      }),
      avatarUrl: textOf(json, 'avatarUrl'),
      avatarFrame:
        AvatarFrameSnapshot.fromDynamic(pick(json, ...keysOf('avatarFrame'))) ??
        (sceneType === 'avatarFrame' ? wornFrame(json, products) : noFrame),
      previewImageUrl: readText(previewImageUrl ?? (sceneType === 'chatBubble' ? undefined : effectImageUrl)),
    })
  }

  /** With a product in the place of what the user wears. */
  showing(product: DecorationMallProduct): this {
    const { name, textColor, type } = product
    const { scenePayload } = this
    // Only a product of type `avatarFrame` may change the frame. `avatarFramePreview` itself
    // doesn't look at the type, so the check has to be here.
    const frame = type === 'avatarFrame' ? product.avatarFramePreview : undefined
    const picture = type === 'chatBubble' ? product.cardPreviewUrl : product.effectImageUrl
    // Empty labels, addresses and colours are passed on as undefined, whereas
    // `withoutEquippedDecoration` passes '' to blank a field. The status text depends on
    // ownership: a product that isn't owned and costs 100 shows "100钻石", one in use shows its
    // secondary label or, without that, its status label.
    return this.copyWith({
      title: name,
      subtitle: product.secondaryLabel || undefined,
      scenePayload: scenePayload.copyWith({
        ...wordsFor[type](name),
        statusText:
          product.status === 'notOwned' ? product.priceText : product.secondaryLabel || product.statusLabel,
        stagePreviewAssetUrl: type === 'avatarFrame' ? undefined : product.stagePreviewAssetUrl || undefined,
        chatBubbleCornerAnimation: type === 'chatBubble' ? product.chatBubbleCornerAnimation : undefined,
        textColor: type === 'chatBubble' || type === 'entryBanner' ? textColor || undefined : undefined,
      }),
      avatarFrame: frame?.displayImageUrl ? frame : undefined,
      previewImageUrl: picture || undefined,
    })
  }

  /** The bubble on the stage. Where there is only a picture of one, it can't be drawn. */
  bubbleOf(product: DecorationMallProduct | undefined): ChatBubbleSnapshot {
    const { scenePayload } = this
    // The product's own stretch values win even when its bubble can't be drawn and the material
    // has to come from the scene.
    const ninePatchConfig = product?.ninePatchConfig ?? scenePayload.ninePatchConfig
    return product?.chatBubblePreview ?? ChatBubbleSnapshot.fromJson({ ...scenePayload, ninePatchConfig })
  }

  /** After the user has taken off what they wore. */
  withoutEquippedDecoration(type: DecorationMallTabType): DecorationMallPreviewModel {
    const { anchorName, messageText, roomTitle, stagePreviewAssetUrl } = this.scenePayload
    const isFrame = type === 'avatarFrame'
    // Spreading `false` adds no keys, so for a bubble only the three texts survive, and material,
    // nine patch, colour and corners are gone. Other types keep the whole payload and lose just
    // the fields blanked below.
    const bare = DecorationMallScenePreviewPayload.fromJson({
      ...(type !== 'chatBubble' && this.scenePayload),
      anchorName,
      messageText,
      roomTitle,
    })
    // Taking off a frame empties the frame but leaves the pictures on the stage; for the other
    // types it is the reverse. For a mount the title becomes "坐骑预览".
    return this.copyWith({
      title: `${DecorationMallTabItem.fromType(type).label}预览`,
      sceneType: type,
      scenePayload: bare.copyWith({
        stagePreviewAssetUrl: isFrame ? stagePreviewAssetUrl : '',
        statusText: '',
      }),
      avatarFrame: isFrame ? noFrame : this.avatarFrame,
      previewImageUrl: isFrame ? this.previewImageUrl : '',
    })
  }
}

/** What is said on the stage of each type. */
const wordsFor: Readonly<
  Record<DecorationMallTabType, (name: string) => { messageText: string; roomTitle: string }>
> = {
  avatarFrame: (name) => ({ messageText: `${name} 已选中，顶部展示实际穿戴效果`, roomTitle: name }),
  chatBubble: (name) => ({
    messageText: `今晚和你聊天时，消息框会切成 ${name}`,
    roomTitle: '聊天场景预览',
  }),
  entryBanner: (name) => ({ messageText: `${name} 会在入场时优先展示`, roomTitle: '房间入场预览' }),
  mount: (name) => ({ messageText: `${name} 已准备好作为你的舞台坐骑`, roomTitle: '房间坐骑预览' }),
}

/** "previewImageUrl" and "preview_image_url". */
const keysOf = (key: string) => [key, key.replace(/[A-Z]/g, (letter) => `_${letter.toLowerCase()}`)]
const textOf = (json: JsonMap, key: string): string => readText(pick(json, ...keysOf(key)))

/**
 * Picks the stage picture by type. A bubble prefers the answer's own stage address to the worn
 * product's, while frames and banners ask the worn product before the answer's preview image. The
 * effect image comes last in both.
 */
function stageUrl(
  json: JsonMap,
  { stagePreviewAssetUrl: own }: DecorationMallScenePreviewPayload,
  worn: DecorationMallProduct | undefined,
  type: DecorationMallTabType,
): string {
  const effectImageUrl = textOf(json, 'effectImageUrl')
  if (type === 'chatBubble')
    return firstText(own, textOf(json, 'stagePreviewAssetUrl'), worn?.stagePreviewAssetUrl, effectImageUrl)
  if (type !== 'mount')
    return firstText(own, worn?.stagePreviewAssetUrl, textOf(json, 'previewImageUrl'), effectImageUrl)
  // A mount's stage needs a still picture, so videos are passed over. With "/a.mp4" as its own
  // address, "/b.png" as preview image and no picture from the worn product or the effect, the
  // result is "/b.png".
  const effect = EffectResource.fromJson(pick(json, ...keysOf('effectResource')))
  const still = firstStillUrl(textOf(json, 'previewImageUrl'), effectImageUrl)
  return firstText(
    firstStillUrl(own),
    worn?.previewPosterUrl,
    effect.fallbackImageUrl,
    effect.thumbnailUrl,
    still,
  )
}

/** The frame that the answer names as worn, else that of the product with the status "using". */
function wornFrame(json: JsonMap, products: readonly DecorationMallProduct[]): AvatarFrameSnapshot {
  const itemId = textOf(json, 'equippedItemId')
  // Without the check for '', an answer that names no item would match a product whose id is empty
  // too. A named item wins even if its status isn't `using`.
  const product =
    products.find((each) => itemId !== '' && each.itemId === itemId) ??
    products.find(({ status }) => status === 'using')
  const frame = product?.avatarFramePreview
  return frame?.copyWith({ name: textOf(json, 'equippedItemName') || frame.name }) ?? noFrame
}
