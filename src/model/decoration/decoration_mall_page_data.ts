import { record } from '../../lib_base/util/record'
import {
  asMap,
  isMap,
  pick,
  readOptionalInt,
  readRecords,
  requireList,
  requireMap,
} from '../../lib_base/util/record_reader'
import { AvatarFrameSnapshot } from './avatar_frame_snapshot'
import { ChatBubbleSnapshot } from './chat_bubble_snapshot'
import { DecorationMallPreviewModel } from './decoration_mall_preview'
import { DecorationMallProduct } from './decoration_mall_product'
import {
  DecorationMallTabItem,
  type DecorationMallTabType,
  decorationMallTabs,
  readDecorationMallTabType,
} from './decoration_mall_tabs'

interface DecorationMallPageFields {
  /** Undefined when the back end didn't tell; the balance that the app knows then stays. */
  readonly balanceDiamonds: number | undefined
  readonly types: readonly DecorationMallTabItem[]
  readonly selectedType: DecorationMallTabType
  readonly preview: DecorationMallPreviewModel
  readonly products: readonly DecorationMallProduct[]
}

/** One tab of the mall. Buying, putting on and taking off answer with it too. */
export class DecorationMallPageData extends record<DecorationMallPageFields>() {
  /** Fails when a list isn't one. */
  static fromJson(data: unknown): DecorationMallPageData {
    const json = requireMap(data)
    const types = requireList(json.types).map((tab) =>
      isMap(tab) ? DecorationMallTabItem.fromJson(tab) : DecorationMallTabItem.fromType(tab),
    )
    const products = readRecords(requireList(json.items), (item) => DecorationMallProduct.fromJson(item))
    const selectedType = readDecorationMallTabType(pick(json, 'selectedType', 'selected_type'))
    return new DecorationMallPageData({
      balanceDiamonds: readOptionalInt(pick(json, 'balanceDiamonds', 'balance_diamonds')),
      types: types.length > 0 ? types : decorationMallTabs,
      selectedType,
      preview: DecorationMallPreviewModel.fromJson(asMap(json.preview), products, selectedType),
      products,
    })
  }

  /** The bubble that the user wears by this answer. */
  get wornBubble(): ChatBubbleSnapshot | undefined {
    const worn = this.products.find(({ type, status }) => type === 'chatBubble' && status === 'using')
    if (worn?.chatBubblePreview) return worn.chatBubblePreview
    const { title, scenePayload } = this.preview
    const bubble = ChatBubbleSnapshot.fromJson({
      ...scenePayload,
      name: title,
      effectImageUrl: scenePayload.stagePreviewAssetUrl,
    })
    return bubble.canRender ? bubble : undefined
  }
}

/** What buying, putting on or taking off changed about the user. */
export interface DecorationMallActionResult {
  readonly balanceDiamonds: number | undefined
  /** Empty when the user wears none any more; undefined when nothing is said of it. */
  readonly avatarFrame?: AvatarFrameSnapshot
  readonly chatBubble?: ChatBubbleSnapshot
  /** What the user has bought, put on or taken off, as it is now. */
  readonly product?: DecorationMallProduct
  /** The user wears it now. */
  readonly isUsing: boolean
}

/** A missing `itemId` means that the user has taken off what they wore. */
export function decorationMallActionResult(
  page: DecorationMallPageData,
  type: DecorationMallTabType,
  itemId?: string,
): DecorationMallActionResult {
  const { balanceDiamonds, preview, products, wornBubble } = page
  const product = products.find((each) => each.itemId === itemId)
  const isUsing = product?.status === 'using'
  const isTakenOff = itemId === undefined
  const result = { balanceDiamonds, product, isUsing }
  if (!isUsing && !isTakenOff) return result
  if (type === 'avatarFrame')
    return {
      ...result,
      avatarFrame: isTakenOff
        ? AvatarFrameSnapshot.fromJson({})
        : (product?.avatarFramePreview ?? preview.avatarFrame),
    }
  if (type === 'chatBubble')
    return {
      ...result,
      chatBubble: isTakenOff ? ChatBubbleSnapshot.fromJson({}) : (product?.chatBubblePreview ?? wornBubble),
    }
  return result
}
