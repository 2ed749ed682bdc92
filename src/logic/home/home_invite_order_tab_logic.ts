import { BaseLogic } from '../../lib_base/controller/base_logic'
import { PagedList } from '../../lib_base/controller/paged_list'
import { reactive } from '../../lib_base/controller/reactive'
import { registry } from '../../lib_base/controller/registry'
import { logger } from '../../lib_base/log/x_log'
import { openPage } from '../../lib_base/routers/open_page'
import { UserManager } from '../../manager/user/user_manager'
import type { InviteOrderSummaryResp } from '../../model/invite_order/invite_order_models'
import type { UserResp } from '../../model/user/user_resp'
import { AppInviteOrderApiService } from '../../service/invite_order/app_invite_order_api_service'

export type HomeOrderTabSection = 'ongoing' | 'completed'

export interface HomeInviteOrderTabLogicOptions {
  readonly service?: Pick<AppInviteOrderApiService, 'fetchMyList'>
  readonly users?: Pick<UserManager, 'user'>
}

/** The player's order tab: what they are looking for, and what they found. */
export class HomeInviteOrderTabLogic extends BaseLogic {
  /** The completed orders have been looked at. */
  @reactive accessor wantsCompleted = false
  readonly sections: Readonly<Record<HomeOrderTabSection, PagedList<InviteOrderSummaryResp>>>
  readonly #service: Pick<AppInviteOrderApiService, 'fetchMyList'>
  readonly #users: Pick<UserManager, 'user'>

  constructor({
    service = new AppInviteOrderApiService(),
    users = registry.find(UserManager),
  }: HomeInviteOrderTabLogicOptions = {}) {
    super({ viewState: 'idle' })
    this.#service = service
    this.#users = users
    this.sections = {
      ongoing: this.#listOf('published', '加载进行中约单失败'),
      completed: this.#listOf('completed', '加载已完成约单失败'),
    }
  }

  protected override onInit(): void {
    super.onInit()
    void this.sections.ongoing.load()
  }

  get user(): UserResp {
    return this.#users.user
  }

  /** The completed ones are loaded when they are first looked at. */
  show(section: HomeOrderTabSection): void {
    if (section === 'ongoing' || this.wantsCompleted) return
    this.wantsCompleted = true
    void this.sections.completed.load()
  }

  /** For whenever the tab comes into view: an order may have been published or completed meanwhile. */
  lookAgain = (): void => {
    const { ongoing, completed } = this.sections
    for (const list of this.wantsCompleted ? [ongoing, completed] : [ongoing]) {
      // An answer that is still on its way may be older than the change.
      void (list.hasAnswer ? list.reload() : list.refresh())
    }
  }

  openDetail = ({ id }: InviteOrderSummaryResp): Promise<void> =>
    openPage('/invite-order/detail', { inviteOrderId: id })

  openCreate = (): Promise<void> => openPage('/invite-order/create')

  #listOf(status: 'published' | 'completed', fallback: string): PagedList<InviteOrderSummaryResp> {
    const isOngoing = status === 'published'
    return new PagedList(
      this,
      async () => {
        const orders = await this.#service.fetchMyList([status])
        const items = orders.filter((order) => order.status === status)
        if (orders.length > 0 && items.length === 0) {
          const others = orders.map((order) => order.status).join()
          logger.warning(`首页约单分区加载到数据但筛选后为空: isOngoing=${isOngoing} rawStatuses=${others}`)
        }
        // One's own come first.
        return { items: isOngoing ? items.toSorted((a, b) => Number(b.isMine) - Number(a.isMine)) : items }
      },
      { name: '首页约单分区', about: () => `isOngoing=${isOngoing}`, fallback },
    )
  }
}
