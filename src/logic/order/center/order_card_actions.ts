/*
 * Carries out what the user does on an order card and keeps, by order id, which action is under
 * way. Calls to the back end pass through #run, which turns down a second one for the same order.
 * Those that change the order go through #change around it, which adds the toasts and handles
 * errors. Opening a page takes no such lock; after a refund page or a repeated order the lists are
 * told to refresh.
 */
import { reactive } from '../../../lib_base/controller/reactive'
import { logger } from '../../../lib_base/log/x_log'
import { openPage } from '../../../lib_base/routers/open_page'
import { AppToast } from '../../../lib_base/widgets/basic/app_toast'
import { toastError } from '../../../lib_base/widgets/basic/toast_error'
import { type OrderCancelFormData, submitReason } from '../../../model/order/order_cancel_form'
import type {
  OrderActionViewData,
  OrderCardActionType,
  OrderCardViewData,
} from '../../../model/order/order_card_view_data'
import type { OrderDetailResp } from '../../../model/order/order_detail_models'
import type { OrderListItemResp } from '../../../model/order/order_list_models'
import type {
  OrderReviewSubmitFormData,
  OrderReviewTagOptionsResp,
} from '../../../model/order/order_review_models'
import type { AppOrderCenterApiService } from '../../../service/order/order_center_api_service'
import { orderAgain } from './order_again'

/**
 * A card is only what is shown, so the order behind it is looked up here and may be gone.
 */
interface OrderLists {
  orderOf(card: OrderCardViewData): OrderListItemResp | undefined
  refreshPage(card: OrderCardViewData): void
  refreshTab(card: OrderCardViewData): void
}

/** What the buttons of the cards do. Each card does one thing at a time; what became of its order, the lists hear. */
export class OrderCardActions {
  /**
   * A new map is assigned for each change: altering the old one would bypass the setter of the
   * accessor.
   */
  @reactive private accessor running: ReadonlyMap<string, OrderCardActionType> = new Map()

  constructor(
    private readonly orders: AppOrderCenterApiService,
    private readonly lists: OrderLists,
  ) {}

  runningOn = (orderId: string): OrderCardActionType | undefined => this.running.get(orderId)

  /** Runs the actions that need nothing more from the user. */
  async handleCardActionTap(
    { type, isLoading, isDisabled }: OrderActionViewData,
    card: OrderCardViewData,
  ): Promise<void> {
    // The card tells how things stood when it was made. #run checks once more against the present
    // state.
    if (isLoading || isDisabled || card.actionInFlight) return
    const { orderId } = card
    // Three types are carried out here. The others, such as cancelOrder, which needs a form, have
    // methods of their own and would end in the toast.
    if (type === 'acceptOrder') await this.#change(card, type, '已接单', () => this.orders.accept(orderId))
    else if (type === 'requestComplete')
      await this.#change(card, type, '已发起完成确认', () => this.orders.requestComplete(orderId))
    else if (type === 'orderAgain') await this.#orderAgain(card)
    else AppToast.show('功能建设中')
  }

  cancelOrder = (card: OrderCardViewData, form: OrderCancelFormData) =>
    this.#change(card, 'cancelOrder', '订单已取消', () =>
      this.orders.cancel(card.orderId, submitReason(form)),
    )

  confirmCompleteOrder = (card: OrderCardViewData) =>
    this.#change(card, 'confirmComplete', '订单已完成', () => this.orders.confirmComplete(card.orderId))

  // Reviews

  /** Nothing while the card does something else. */
  prepareReviewTagOptions = (card: OrderCardViewData): Promise<OrderReviewTagOptionsResp | undefined> =>
    this.#run(card, 'writeReview', () => this.orders.fetchReviewTagOptions(card.skillId))

  /**
   * Uses the same type as the fetch of the tag options. While either runs, the other is ignored
   * for this card.
   */
  submitReview = (card: OrderCardViewData, form: OrderReviewSubmitFormData) =>
    this.#change(card, 'writeReview', '评价已提交', () => this.orders.review(card.orderId, form))

  /** Nothing while the card does something else. */
  fetchReviewDetail = (card: OrderCardViewData): Promise<OrderDetailResp | undefined> =>
    this.#run(card, 'viewReview', () => this.orders.fetchDetail(card.orderId))

  /**
   * Runs as viewReview, since editing has no button type of its own here.
   */
  editBuyerReview = (card: OrderCardViewData, form: OrderReviewSubmitFormData) =>
    this.#change(card, 'viewReview', '评价已修改', () => this.orders.editBuyerReview(card.orderId, form))

  // Other pages

  openServiceOrderDetail = async ({ serviceOrderId }: OrderCardViewData): Promise<void> => {
    if (serviceOrderId) await openPage('/orders/detail', { serviceOrderId })
    else AppToast.show('订单信息无效')
  }

  openRefundApply = (card: OrderCardViewData) => this.#openRefund('/orders/refund/apply', card)
  openRefundDetail = (card: OrderCardViewData) => this.#openRefund('/orders/refund/detail', card)

  async #openRefund(
    page: '/orders/refund/apply' | '/orders/refund/detail',
    card: OrderCardViewData,
  ): Promise<void> {
    const { serviceOrderId } = card
    if (!serviceOrderId) return AppToast.show('订单信息无效')
    await openPage(page, { serviceOrderId })
    this.lists.refreshPage(card)
  }

  /**
   * The tab is refreshed even when orderAgain could only show its toast.
   */
  async #orderAgain(card: OrderCardViewData): Promise<void> {
    const order = this.lists.orderOf(card)
    if (!order) return
    await orderAgain(order)
    this.lists.refreshTab(card)
  }

  /**
   * Failures of the change are shown and logged here, not passed on, unlike those of the two
   * fetches that call #run directly.
   */
  async #change(
    card: OrderCardViewData,
    type: OrderCardActionType,
    done: string,
    change: () => Promise<OrderDetailResp>,
  ): Promise<void> {
    try {
      // An ignored action gives undefined, so it isn't reported as done.
      if (await this.#run(card, type, change)) AppToast.show(done)
    } catch (error) {
      logger.error('订单中心操作失败', { error })
      toastError(error, '订单操作失败')
      // By now #run has released the card, so it isn't marked as running during this call.
      await this.orders.lookAgain(card.orderId, error)
    }
  }

  async #run<T>(
    { orderId }: OrderCardViewData,
    type: OrderCardActionType,
    work: () => Promise<T>,
  ): Promise<T | undefined> {
    // There is no await between this check and the entry in the map, so two quick taps can't both
    // get through.
    const active = this.running.get(orderId)
    if (active) {
      logger.info(`订单中心卡片操作已忽略: orderId=${orderId} active=${active} next=${type}`)
      return undefined
    }
    this.running = new Map([...this.running, [orderId, type]])
    try {
      return await work()
    } finally {
      // Runs after a failure too, or the card would stay locked. It starts from the present map,
      // not the one from before the work: if orders 7 and 8 run and 7 ends, 8 stays.
      this.running = new Map([...this.running].filter(([id]) => id !== orderId))
    }
  }
}
