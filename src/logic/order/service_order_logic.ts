import { BaseLogic, type BaseLogicOptions } from '../../lib_base/controller/base_logic'
import { reactive } from '../../lib_base/controller/reactive'
import { registry } from '../../lib_base/controller/registry'
import type { UserActionOptions } from '../../lib_base/controller/user_action'
import { AppToast } from '../../lib_base/widgets/basic/app_toast'
import { UserManager } from '../../manager/user/user_manager'
import type { OrderDetailResp } from '../../model/order/order_detail_models'
import type { ServiceOrderDetailRouteArgs } from '../../model/order/service_order_route_args'
import { AppOrderCenterApiService } from '../../service/order/order_center_api_service'
import { followOrders } from './order_follower'

export interface ServiceOrderLogicOptions extends BaseLogicOptions {
  readonly users?: Pick<UserManager, 'userId'>
}

interface OrderChangeOptions extends Pick<UserActionOptions, 'afterClose'> {
  readonly done: string
  readonly failed: string
}

/** The controller of a page about one order. It shows whatever becomes of that order. */
export abstract class ServiceOrderLogic extends BaseLogic {
  @reactive accessor detail: OrderDetailResp | undefined
  /** Something is being done to the order. */
  @reactive accessor isActing = false
  readonly orderId: string
  protected readonly orders = new AppOrderCenterApiService(this.api)
  protected abstract readonly loadingFailed: string
  readonly #users: Pick<UserManager, 'userId'>

  constructor({ serviceOrderId }: ServiceOrderDetailRouteArgs, options: ServiceOrderLogicOptions = {}) {
    super(options)
    this.orderId = serviceOrderId.trim()
    this.#users = options.users ?? registry.find(UserManager)
  }

  protected override onInit(): void {
    const show = (detail: OrderDetailResp) => {
      this.detail = detail
      this.setIdle()
    }
    followOrders(this, ({ orderId, detail }) => orderId === this.orderId && show(detail), this.orders)
    void this.loadDetail()
  }

  get currentUserId(): string {
    return this.#users.userId.trim()
  }

  /** The user serves the order. Whoever else sees it counts as its buyer. */
  get isCompanionActor(): boolean {
    return this.detail !== undefined && this.detail.order.companionUserId === this.currentUserId
  }

  loadDetail = async (): Promise<void> => {
    this.setBusy()
    await this.refreshDetail()
  }

  /** Loads the order anew with the page in sight. */
  refreshDetail = async (): Promise<void> => {
    try {
      await this.orders.fetchDetail(this.orderId)
    } catch (error) {
      if (this.isAlive) this.setFailed(error, this.loadingFailed)
    }
  }

  /** One thing at a time: what is asked for meanwhile isn't done. */
  protected async once<T>(work: () => Promise<T>): Promise<T | undefined> {
    if (this.isActing || !this.isAlive) return undefined
    this.isActing = true
    try {
      return await work()
    } finally {
      this.isActing = false
    }
  }

  /** Does something to the order, and says how that went. True when it is done. */
  protected async act(
    change: () => Promise<OrderDetailResp>,
    { done, failed, afterClose }: OrderChangeOptions,
  ): Promise<boolean> {
    try {
      const isDone = (await this.once(change)) !== undefined && this.isAlive
      if (isDone) AppToast.show(done)
      return isDone
    } catch (error) {
      if (this.isAlive || afterClose === 'tell') this.toastError(error, failed)
      await this.orders.lookAgain(this.orderId, error)
      return false
    }
  }
}
