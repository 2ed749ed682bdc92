/*
 * Reads and changes service orders through the API. The methods for a single order choose a path
 * and a body and end in `#detail`, which checks the id and passes the request through `orderNews`
 * as a read or a change. A change may bring a test of the finished order along: if its answer is
 * lost, the order is fetched and the test decides whether the change went through. The functions
 * at the end tidy texts, lists and stars before they are sent.
 */
import { ApiPaths } from '../../config/api_paths'
import { AppApiConfig } from '../../config/app_api_config'
import { answerOf } from '../../lib_base/net/answer_of'
import { ApiClient } from '../../lib_base/net/api_client'
import { ApiFailure } from '../../lib_base/net/api_result'
import { briefly, sendOrFind } from '../../lib_base/net/send_or_find'
import { asRecord } from '../../lib_base/util/json_record'
import { Unsent } from '../../lib_base/util/unsent'
import { OrderPrimaryTab, OrderStatusFilter } from '../../model/order/order_center_route_args'
import {
  OrderDetailResp,
  type OrderRefundInfoResp,
  type OrderRefundProcessStatus,
} from '../../model/order/order_detail_models'
import { OrderListResp, type UnifiedOrderStatus } from '../../model/order/order_list_models'
import {
  type OrderReviewSubmitFormData,
  OrderReviewTagOptionsResp,
} from '../../model/order/order_review_models'
import { orderNews } from './order_news'

/**
 * Pages count from 1. `fetchList` replaces a page or size of zero or less by 1 or 50.
 */
export interface OrderListQuery {
  readonly primaryTab: OrderPrimaryTab
  readonly statusFilter: OrderStatusFilter
  readonly page: number
  readonly pageSize: number
}

/** Why somebody wants a refund, or refuses one. */
export interface OrderRefundReasons {
  readonly reason: string
  readonly description: string
  readonly evidenceUrls: readonly string[]
}

/** Reviews that have left their sheet and aren't there yet. */
export const unsentReviews = new Unsent<OrderReviewSubmitFormData>()

/** Service orders. Whatever changes one gives it back whole. Each call fails with a text for the user. */
export class AppOrderCenterApiService {
  constructor(private readonly api: ApiClient = ApiClient.instance) {}

  /**
   * The tab and the filter are looked up for the back end's spelling: 'mine' goes out as 'MINE'.
   */
  fetchList({ primaryTab, statusFilter, page, pageSize }: OrderListQuery): Promise<OrderListResp> {
    return answerOf(this.api, {
      name: '订单中心列表加载',
      about: `primaryTab=${primaryTab} statusFilter=${statusFilter} sourceType=all`,
      path: ApiPaths.orders.all,
      queryParameters: {
        primaryTab: OrderPrimaryTab[primaryTab],
        statusFilter: OrderStatusFilter[statusFilter],
        page: page > 0 ? page : 1,
        pageSize: pageSize > 0 ? pageSize : 50,
      },
      parser: asRecord(OrderListResp),
      describe: ({ items, total }) => `count=${items.length} total=${total}`,
      level: 'error',
      fallback: '加载订单列表失败',
    })
  }

  fetchDetail = (orderId: string) =>
    this.#detail('订单详情加载', 'get', AppApiConfig.orderDetailPath, orderId)

  /**
   * After a change that failed: another phone may have been first, or only the answer was lost. Whoever shows the order
   * hears how it stands.
   */
  async lookAgain(orderId: string, error: unknown): Promise<void> {
    // Only an `ApiFailure` is worth a second look; the plain error from `required` means that
    // nothing was sent. If the look fails too, that is dropped, and the caller still has the first
    // error to show.
    if (error instanceof ApiFailure) await briefly(this.fetchDetail(orderId)).catch(() => {})
  }

  /**
   * An accepted order is in service, so 'serving' is the sign to look for when the answer is lost.
   */
  accept = (orderId: string) =>
    this.#detail('接单', 'post', AppApiConfig.orderAcceptPath, orderId, {}, isIn('serving'))

  requestComplete = (orderId: string) =>
    this.#detail(
      '发起完成',
      'post',
      AppApiConfig.orderCompleteRequestPath,
      orderId,
      {},
      isCompletionRequested,
    )

  confirmComplete = (orderId: string) =>
    this.#detail('确认完成', 'post', AppApiConfig.orderConfirmCompletePath, orderId, {}, isIn('completed'))

  /**
   * Unlike a refund, a cancellation may go without a reason: a blank one is sent as an empty text.
   */
  cancel(orderId: string, reason: string): Promise<OrderDetailResp> {
    const body = { reason: reason.trim() }
    return this.#detail('取消订单', 'post', AppApiConfig.orderCancelPath, orderId, body, isIn('canceled'))
  }

  review(orderId: string, form: OrderReviewSubmitFormData): Promise<OrderDetailResp> {
    const { role, rating, liked = null } = form
    // A buyer gives stars and a companion a like. Whichever is missing goes out as null instead of
    // being left out.
    const opinion = role === 'buyer' ? { rating: rating === undefined ? null : stars(rating) } : { liked }
    const body = { ...opinion, ...wordsOf(form) }
    // Looks at the review of the same role only, since the other side may have written theirs long
    // before.
    const isThere = ({ buyerReview, companionReview }: OrderDetailResp) =>
      (role === 'buyer' ? buyerReview : companionReview) !== undefined
    const order = this.#detail('评价订单', 'post', AppApiConfig.orderReviewsPath, orderId, body, isThere)
    return whenSent(order, form)
  }

  /** A review without stars gets all five. */
  editBuyerReview(orderId: string, form: OrderReviewSubmitFormData): Promise<OrderDetailResp> {
    // An order without a buyer's review yields undefined in the check below, not false, so it
    // doesn't pass as edited.
    const body = { rating: stars(form.rating ?? 5), ...wordsOf(form) }
    // A review can be changed only once.
    const isEdited = ({ buyerReview }: OrderDetailResp) => buyerReview?.canEditOnce === false
    const order = this.#detail('修改评价', 'put', AppApiConfig.orderBuyerReviewPath, orderId, body, isEdited)
    return whenSent(order, form)
  }

  fetchReviewTagOptions(skillId?: string): Promise<OrderReviewTagOptionsResp> {
    return answerOf(this.api, {
      name: '评价标签加载',
      path: AppApiConfig.orderReviewTagOptionsPath(skillId),
      parser: asRecord(OrderReviewTagOptionsResp),
      fallback: '加载评价标签失败',
    })
  }

  async requestRefund(
    orderId: string,
    { quantity, reason, description, evidenceUrls }: OrderRefundReasons & { readonly quantity: number },
  ): Promise<OrderDetailResp> {
    // At least one unit is refunded, so a quantity of 0 becomes 1. The reason must be there, while
    // a blank description is just left out. No test goes along with this change, so a lost answer
    // isn't looked up on the order.
    const body = {
      quantity: Math.max(1, quantity),
      reason: required(reason, '退款原因不能为空'),
      ...(description.trim() !== '' && { description: description.trim() }),
      evidenceUrls: few(evidenceUrls),
    }
    return this.#detail('申请退款', 'post', AppApiConfig.orderRefundsPath, orderId, body)
  }

  approveRefund = (orderId: string, refundId: string) =>
    this.#refund('同意退款', AppApiConfig.orderRefundApprovePath, orderId, refundId, {}, hasEnded('approved'))

  async rejectRefund(
    orderId: string,
    refundId: string,
    { reason, description, evidenceUrls }: OrderRefundReasons,
  ): Promise<OrderDetailResp> {
    // Refusing a refund takes a description as well as a reason. Both are checked before anything
    // is sent, and as the method is async, a blank one rejects the promise.
    const body = {
      reason: required(reason, '拒绝理由不能为空'),
      description: required(description, '拒绝说明不能为空'),
      evidenceUrls: few(evidenceUrls),
    }
    return this.#refund(
      '拒绝退款',
      AppApiConfig.orderRefundRejectPath,
      orderId,
      refundId,
      body,
      hasEnded('rejected'),
    )
  }

  /** Asks customer service to step in. */
  requestRefundSupport = (orderId: string, refundId: string) =>
    this.#refund(
      '申请客服介入',
      AppApiConfig.orderRefundSupportPath,
      orderId,
      refundId,
      {},
      ({ supportRequested }) => supportRequested,
    )

  async #refund(
    name: string,
    pathOf: (orderId: string, refundId: string) => string,
    orderId: string,
    refundId: string,
    data: object,
    isDone: (refund: OrderRefundInfoResp) => boolean,
  ): Promise<OrderDetailResp> {
    // Checked here already, so that a missing order is reported before a missing refund. `#detail`
    // does the trimming.
    required(orderId, missingOrder)
    const id = required(refundId, '退款 ID 不能为空')
    // Binds the refund's id, because `#detail` passes only the order's id to a path.
    const path = (order: string) => pathOf(order, id)
    return this.#detail(name, 'post', path, orderId, data, ({ refund }) => isDone(refund))
  }

  /** With `isDone`, a change whose answer was lost is done when the order says so. */
  async #detail(
    name: string,
    method: 'get' | 'post' | 'put',
    pathOf: (orderId: string) => string,
    orderId: string,
    data?: object,
    isDone?: (order: OrderDetailResp) => boolean,
  ): Promise<OrderDetailResp> {
    const id = required(orderId, missingOrder)
    // Sends nothing until it is called, which is left to `orderNews`.
    const ask = () =>
      answerOf(this.api, {
        name,
        method,
        about: `orderId=${id}`,
        path: pathOf(id),
        data,
        parser: asRecord(OrderDetailResp),
        fallback: '订单操作失败',
      })
    if (method === 'get') return orderNews.read(id, ask)
    // Kept apart from reads, so that `orderNews` can tell a change of this order from a mere look
    // at it.
    const change = () => orderNews.change(id, ask)
    if (!isDone) return change()
    // The second function runs when the answer was lost. If it gives undefined or fails, the
    // caller is left with the `LostAnswer`.
    return sendOrFind(change, async () => {
      const order = await this.fetchDetail(id)
      return isDone(order) ? order : undefined
    })
  }
}

/** Once the review is there, its sheet needn't begin with this form any more. */
async function whenSent(order: Promise<OrderDetailResp>, form: OrderReviewSubmitFormData) {
  // A failure leaves here, before `forget`, so a form kept in `unsentReviews` stays there for
  // another try.
  const detail = await order
  unsentReviews.forget(form)
  return detail
}

/**
 * Takes the status first and returns the test that `#detail` puts to the order.
 */
const isIn =
  (status: UnifiedOrderStatus) =>
  ({ orderStatus }: OrderDetailResp): boolean =>
    orderStatus === status

/**
 * Looks at how far the refund has come, not at the order's own status.
 */
const hasEnded =
  (status: OrderRefundProcessStatus) =>
  ({ processStatus }: OrderRefundInfoResp): boolean =>
    processStatus === status

/** The companion can't ask again, and not because of a refund; or the buyer has confirmed it already. */
const isCompletionRequested = ({ orderStatus, actions, refund }: OrderDetailResp): boolean =>
  orderStatus === 'completed' ||
  (orderStatus === 'serving' && !actions.canRequestComplete && !isUndecided(refund))

/** The other one, or customer service, still has to answer it. */
const isUndecided = ({ processStatus, supportRequested }: OrderRefundInfoResp): boolean =>
  processStatus === 'pending' || (processStatus === 'rejected' && supportRequested)

const missingOrder = '订单 ID 不能为空'

/** A text that the back end can't do without: a blank one fails. */
function required(text: string, message: string): string {
  // A text of spaces counts as missing; otherwise the trimmed text is returned, so ' 2 ' becomes
  // '2'.
  if (text.trim() === '') throw new Error(message)
  return text.trim()
}

/**
 * Holds the rating between 1 and 5: 9 gives 5, and 0 gives 1.
 */
const stars = (rating: number) => Math.min(5, Math.max(1, rating))

/**
 * Blanks go before the cut, so they don't use up one of the three places: 'a', ' ', ' b ', 'c',
 * 'd' gives a, b, c.
 */
const few = (list: readonly string[]) =>
  list
    .map((text) => text.trim())
    .filter((text) => text !== '')
    .slice(0, 3)

/**
 * Blank content leaves its key out, as spreading false adds nothing. The two lists are sent even
 * when they are empty.
 */
const wordsOf = ({ content, tags, tagCodes }: OrderReviewSubmitFormData) => ({
  ...(content.trim() !== '' && { content: content.trim() }),
  tags: few(tags),
  tagCodes: few(tagCodes),
})
