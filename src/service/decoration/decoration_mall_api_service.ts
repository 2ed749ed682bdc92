/*
 * Loads one tab of the decoration mall and buys, puts on or takes off an item there. The actions
 * are answered with a fresh mall page too, so all requests run through one private method with one
 * parser, and the actions then turn that page into an action result. A purchase also has a way to
 * look its outcome up on the shelf. The service keeps no page; callers hold what they get.
 */
import { ApiPaths } from '../../config/api_paths'
import { answerOf, type Question } from '../../lib_base/net/answer_of'
import { ApiClient } from '../../lib_base/net/api_client'
import { sendOrFind } from '../../lib_base/net/send_or_find'
import {
  type DecorationMallActionResult,
  DecorationMallPageData,
  decorationMallActionResult,
} from '../../model/decoration/decoration_mall_page_data'
import { decorationStatuses } from '../../model/decoration/decoration_mall_product'
import { DecorationMallTabType } from '../../model/decoration/decoration_mall_tabs'

export interface DecorationMallItem {
  readonly type: DecorationMallTabType
  readonly itemId: string
}

/**
 * The `clientRequestId` goes to the back end with the order and stays the same however often that
 * order's `send` runs.
 */
export interface DecorationMallPurchaseRequest extends DecorationMallItem {
  readonly optionId: string
  readonly clientRequestId: string
}

const { mall, purchase, equip, unequip } = ApiPaths.decorations

/** The mall's shelves, and what can be done with what stands there. Each call fails with a text for the user. */
export class DecorationMallApiService {
  constructor(private readonly api: ApiClient = ApiClient.instance) {}

  loadMallPage(type: DecorationMallTabType): Promise<DecorationMallPageData> {
    return this.#ask({
      name: '装扮商城标签加载',
      about: `tab=${type}`,
      path: mall,
      queryParameters: { type: DecorationMallTabType[type] },
      fallback: '装扮商城加载失败',
    })
  }

  /**
   * The type is taken out of the order because the body carries its looked-up form, not the raw
   * value; the other fields go along unchanged.
   */
  async purchase({ type, ...order }: DecorationMallPurchaseRequest): Promise<DecorationMallActionResult> {
    const send = () =>
      this.#ask({
        method: 'post',
        name: '装扮商城购买',
        about: `itemId=${order.itemId} optionId=${order.optionId}`,
        path: purchase,
        data: { type: DecorationMallTabType[type], ...order },
        fallback: '购买失败，请稍后重试',
      })
    // The second function answers whether the purchase took place: it reloads the tab and gives
    // the page only if the item is there with an owned status. An item that is missing or not
    // owned gives undefined.
    const page = await sendOrFind(send, async () => {
      const shelf = await this.loadMallPage(type)
      const bought = shelf.products.find(({ itemId }) => itemId === order.itemId)
      return bought && decorationStatuses[bought.status].isOwned ? shelf : undefined
    })
    // The tab comes from the page here, while `equip` and `unequip` use the type they were asked
    // for.
    return decorationMallActionResult(page, page.selectedType, order.itemId)
  }

  async equip({ type, itemId }: DecorationMallItem): Promise<DecorationMallActionResult> {
    const page = await this.#ask({
      method: 'post',
      name: '装扮商城穿戴',
      about: `tab=${type} itemId=${itemId}`,
      path: equip,
      data: { type: DecorationMallTabType[type], itemId },
      fallback: '穿戴失败，请稍后重试',
    })
    return decorationMallActionResult(page, type, itemId)
  }

  /** Takes off whatever of that type the user wears. */
  async unequip(type: DecorationMallTabType): Promise<DecorationMallActionResult> {
    const page = await this.#ask({
      method: 'post',
      name: '装扮商城取消穿戴',
      about: `tab=${type}`,
      path: unequip,
      data: { type: DecorationMallTabType[type] },
      fallback: '取消穿戴失败，请稍后重试',
    })
    // No item id is passed, since the request names only the type.
    return decorationMallActionResult(page, type)
  }

  /**
   * Parser, description and level stand after the spread, so a question can't override them. The
   * type leaves `parser` out, so callers don't try to supply one.
   */
  #ask(question: Omit<Question<DecorationMallPageData>, 'parser'>): Promise<DecorationMallPageData> {
    return answerOf(this.api, {
      ...question,
      parser: DecorationMallPageData.fromJson,
      describe: ({ balanceDiamonds, products }) =>
        `productCount=${products.length} balanceDiamonds=${balanceDiamonds ?? '-'}`,
      level: 'error',
    })
  }
}
