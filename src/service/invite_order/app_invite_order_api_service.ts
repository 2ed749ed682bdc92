/*
 * Sends the requests about invite orders and turns the answers into models. Calls that need data
 * go through `#fetch`, except the preview with its own parser, while choosing a bid and cancelling
 * go through `#change`, which is content with an answer that has no data. Bidding, choosing and
 * cancelling can't simply be repeated when their answer is lost, so they read the order with
 * `fetchDetail` and look there for the result. Blank ids are refused before a request is made.
 */
import { ApiPaths } from '../../config/api_paths'
import { AppApiConfig } from '../../config/app_api_config'
import { logger } from '../../lib_base/log/x_log'
import { answerOf, type Question } from '../../lib_base/net/answer_of'
import { ApiClient } from '../../lib_base/net/api_client'
import { sendOrFind } from '../../lib_base/net/send_or_find'
import { asPriced, asRecord, type JsonClass, unlessBlank } from '../../lib_base/util/json_record'
import {
  InviteOrderBidCreateReq,
  InviteOrderBidResp,
  InviteOrderCancelReason,
  InviteOrderDetailResp,
  InviteOrderHallResp,
  InviteOrderListResp,
  InviteOrderStatus,
  type InviteOrderSummaryResp,
} from '../../model/invite_order/invite_order_models'
import {
  InviteOrderCreateReq,
  InviteOrderCreateResp,
  InviteOrderFormConfigResp,
  InviteOrderPreviewReq,
  InviteOrderPreviewResp,
} from '../../model/invite_order/invite_order_publish_models'

const PAGE_SIZE = 20

/**
 * `action` and `about` only feed the log line that `named` builds; the rest is handed to
 * `answerOf` as it is. `T` stays `void` for changes whose answer isn't read.
 */
interface Request<T = void>
  extends Pick<Question<T>, 'method' | 'path' | 'data' | 'queryParameters' | 'fallback' | 'describe'> {
  readonly action: string
  /** For the log. */
  readonly about?: string
}

/** What users publish for companions to bid on. Each call fails with a text for the user. */
export class AppInviteOrderApiService {
  constructor(private readonly api: ApiClient = ApiClient.instance) {}

  // Publishing

  fetchFormConfig({ skillId = '' }: { readonly skillId?: string } = {}): Promise<InviteOrderFormConfigResp> {
    // A blank id makes `about` an empty string, so the log line ends after the action.
    return this.#fetch(InviteOrderFormConfigResp, {
      action: 'fetchFormConfig',
      about: skillId.trim() && `skillId=${skillId.trim()}`,
      path: ApiPaths.inviteOrders.formConfig,
      queryParameters: unlessBlank({ skillId }),
      fallback: '加载发约单配置失败',
    })
  }

  preview(wish: InviteOrderPreviewReq): Promise<InviteOrderPreviewResp> {
    // Doesn't use `#fetch`, because that one fixes the parser to `asRecord`, and the preview is
    // read with `asPriced` on `totalDiamondAmount`.
    return answerOf(this.api, {
      ...named('preview', told(wish)),
      method: 'post',
      path: ApiPaths.inviteOrders.preview,
      data: InviteOrderPreviewReq.toJson(wish),
      parser: asPriced(InviteOrderPreviewResp, 'totalDiamondAmount'),
      fallback: '发约单预览失败',
    })
  }

  create(wish: InviteOrderCreateReq): Promise<InviteOrderCreateResp> {
    // A lost answer isn't looked up here as it is for a bid: the order id first arrives with this
    // answer, so there is nothing to look up by.
    return this.#fetch(InviteOrderCreateResp, {
      action: 'create',
      about: told(wish),
      method: 'post',
      path: ApiPaths.inviteOrders.all,
      data: InviteOrderCreateReq.toJson(wish),
      describe: ({ orderId, frozenDiamondAmount }) =>
        `orderId=${orderId} frozenDiamondAmount=${frozenDiamondAmount}`,
      fallback: '创建约单失败',
    })
  }

  // Looking

  fetchHall({ cursor = '' }: { readonly cursor?: string } = {}): Promise<InviteOrderHallResp> {
    // The page size is sent with or without a cursor; a blank cursor is left out.
    return this.#fetch(InviteOrderHallResp, {
      action: 'fetchHall',
      about: `pageSize=${PAGE_SIZE} cursor=${cursor.trim()}`,
      path: ApiPaths.inviteOrders.hall,
      queryParameters: { pageSize: PAGE_SIZE, ...unlessBlank({ cursor }) },
      fallback: '加载约单大厅失败',
    })
  }

  /** The newest twenty of the signed-in user's own orders with the wanted statuses; with any when none is named. */
  async fetchMyList(wanted: readonly InviteOrderStatus[]): Promise<readonly InviteOrderSummaryResp[]> {
    // The set keeps the order of first mention: `['published', 'unknown', 'published']` becomes
    // `['PUBLISHED']` after the mapping below.
    const names = new Set(wanted.filter((status) => status !== 'unknown'))
    const statuses = [...names].map((status) => InviteOrderStatus[status])
    // Spreading `false` adds nothing, so an empty list leaves `statuses` out of the body instead
    // of sending `[]`.
    const { items } = await this.#fetch(InviteOrderListResp, {
      action: 'fetchMyList',
      about: `page=1 pageSize=${PAGE_SIZE} statuses=${statuses.join()}`,
      method: 'post',
      path: ApiPaths.inviteOrders.list,
      data: { page: 1, pageSize: PAGE_SIZE, ...(statuses.length > 0 && { statuses }) },
      fallback: '加载约单列表失败',
    })
    return items
  }

  async fetchDetail(inviteOrderId: string): Promise<InviteOrderDetailResp> {
    // Inside an async method the throw for a blank id becomes a rejection, so callers have one way
    // to handle failures. The same holds for the methods below that take an order id.
    const id = requireOrder(inviteOrderId)
    return this.#fetch(InviteOrderDetailResp, {
      action: 'fetchDetail',
      about: `inviteOrderId=${id}`,
      path: AppApiConfig.inviteOrderDetailPath(id),
      fallback: '加载约单详情失败',
    })
  }

  // Bidding and choosing

  async bid(inviteOrderId: string, bid: InviteOrderBidCreateReq): Promise<InviteOrderBidResp> {
    const id = requireOrder(inviteOrderId)
    // Converted once, ahead of `send`, so that the log line shows the same `bidType` that goes out
    // in the body.
    const data = InviteOrderBidCreateReq.toJson(bid)
    const send = () =>
      this.#fetch(InviteOrderBidResp, {
        action: 'bid',
        about: `inviteOrderId=${id} bidType=${data.bidType}`,
        method: 'post',
        path: AppApiConfig.inviteOrderBidPath(id),
        data,
        fallback: '抢单失败',
      })
    // After a lost answer the order's `myBid` stands in for it. If the order has none, the call
    // fails with the lost answer.
    return sendOrFind(send, async () => (await this.fetchDetail(id)).myBid)
  }

  async selectBid({
    inviteOrderId,
    bidId,
    companionUserId,
  }: {
    readonly inviteOrderId: string
    readonly bidId: string
    readonly companionUserId: string
  }): Promise<void> {
    const id = requireOrder(inviteOrderId)
    // Uses the trimmed text from here on, for the body as well as for the comparison with the bids
    // of the order.
    const bid = required('bidId', bidId, '抢单 ID 不能为空')
    const request = {
      action: 'selectCompanion',
      about: `inviteOrderId=${id} bidId=${bid} companionUserId=${companionUserId.trim()}`,
      path: AppApiConfig.inviteOrderSelectCompanionPath(id),
      data: { bidId: bid, ...unlessBlank({ companionUserId }) },
      fallback: '选中陪玩师失败',
    }
    // Another bid being selected isn't enough. When `b` was chosen and the order shows `c` as
    // selected, the call still fails.
    await this.#change(id, request, ({ bids }) =>
      bids.some((each) => each.id === bid && each.status === 'selected'),
    )
  }

  async cancel(inviteOrderId: string, reason: InviteOrderCancelReason): Promise<void> {
    const id = requireOrder(inviteOrderId)
    // The body and the log carry the mapped value, not the key that callers pass.
    const cancelReason = InviteOrderCancelReason[reason]
    const request = {
      action: 'cancel',
      about: `inviteOrderId=${id} cancelReason=${cancelReason}`,
      path: AppApiConfig.inviteOrderCancelPath(id),
      data: { cancelReason },
      fallback: '取消约单失败',
    }
    await this.#change(id, request, ({ summary }) => summary.status === 'canceled')
  }

  #fetch<T>(Class: JsonClass<T>, { action, about, ...request }: Request<T>): Promise<T> {
    // Requests that name no method rely on the default of `answerOf`, which is a GET. The parser
    // comes last and is built from the class, so a caller can't replace it through the request.
    return answerOf(this.api, { ...named(action, about), ...request, parser: asRecord(Class) })
  }

  /** When the answer is lost, the order tells whether it is done. */
  async #change(
    inviteOrderId: string,
    { action, about, ...request }: Request,
    isDone: (order: InviteOrderDetailResp) => boolean,
  ): Promise<void> {
    // `false` is turned into `undefined`, the same "nothing found" that `bid` gives for an order
    // without a bid, so the lost answer stays a failure. The result has no use beyond that, hence
    // `unknown`.
    await sendOrFind<unknown>(
      () => answerOf(this.api, { ...named(action, about), method: 'post', ...request }),
      async () => isDone(await this.fetchDetail(inviteOrderId)) || undefined,
    )
  }
}

/**
 * The trim removes the space that an empty `about` leaves behind: `named('cancel')` gives
 * `action=cancel`. `as const` keeps `level` a literal type instead of a plain string.
 */
const named = (action: string, about = '') =>
  ({ name: '邀约单服务请求', about: `action=${action} ${about}`.trim(), level: 'error' }) as const

/**
 * Takes the preview's type but serves `create` too, whose wish has the same three fields. Whatever
 * else a wish holds stays out of the log.
 */
const told = ({ skillId, priceOptionId, quantity }: InviteOrderPreviewReq) =>
  `skillId=${skillId} priceOptionId=${priceOptionId} quantity=${quantity}`

/** A text that the back end can't do without: a blank one fails. */
function required(name: string, text: string, message: string): string {
  // Callers have to go on with the returned text, not with their argument: `' a/b '` comes back as
  // `a/b`.
  if (text.trim() !== '') return text.trim()
  logger.warning(`邀约单服务参数校验失败: ${name} 为空`)
  throw new Error(message)
}

const requireOrder = (id: string) => required('inviteOrderId', id, '约单 ID 不能为空')
