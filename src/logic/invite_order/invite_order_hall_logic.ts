/*
 * Keeps a paged list of invite orders, in which each row carries a deadline, so that a view can
 * count down without asking again. Opening the logic subscribes to notices and loads the first
 * page; the list calls back into #load for its pages. A notice that a companion was chosen first
 * takes the row out and then reloads, so the view needn't wait for the network.
 */
import { BaseLogic, type BaseLogicOptions } from '../../lib_base/controller/base_logic'
import { PagedList } from '../../lib_base/controller/paged_list'
import { registry } from '../../lib_base/controller/registry'
import { openPage } from '../../lib_base/routers/open_page'
import {
  InviteOrderImNotificationCoordinator,
  type InviteOrderRealtimeEvent,
} from '../../manager/invite_order/invite_order_im_notification_coordinator'
import { UserManager } from '../../manager/user/user_manager'
import type { InviteOrderHallItemResp } from '../../model/invite_order/invite_order_models'
import type { UserResp } from '../../model/user/user_resp'
import { AppInviteOrderApiService } from '../../service/invite_order/app_invite_order_api_service'
import { InviteDeadlines } from './invite_deadlines'

export interface InviteOrderHallOptions extends BaseLogicOptions {
  readonly users?: Pick<UserManager, 'user'>
}

export interface HallRow {
  readonly id: string
  readonly order: InviteOrderHallItemResp
  /** By the server's clock. */
  readonly deadline: number
}

/** What others are looking for and companions can answer. */
export class InviteOrderHallLogic extends BaseLogic {
  readonly list: PagedList<HallRow, string>
  readonly #service = new AppInviteOrderApiService(this.api)
  readonly #users: Pick<UserManager, 'user'>
  /**
   * One instance serves the logic for its whole life: a reload that names the same seconds again
   * must not start a row's clock anew.
   */
  readonly #deadlines = new InviteDeadlines()

  constructor({ users = registry.find(UserManager), ...options }: InviteOrderHallOptions = {}) {
    // The options are spread last, so a given viewState wins over 'idle'.
    super({ viewState: 'idle', ...options })
    this.#users = users
    this.list = new PagedList(this, (cursor?: string) => this.#load(cursor), {
      idOf: ({ id }) => id,
      name: '约单大厅',
      fallback: { first: '加载约单大厅失败', refresh: '加载约单大厅失败', more: '加载更多约单失败' },
    })
  }

  protected override onInit(): void {
    super.onInit()
    // Subscribing comes before the first load, so that a choice made while it runs is heard.
    this.listen(registry.find(InviteOrderImNotificationCoordinator).events, (event) => this.#hear(event))
    void this.list.load()
  }

  get user(): UserResp {
    return this.#users.user
  }

  /** For whenever the hall comes into view: orders may have come, gone or been answered meanwhile. */
  lookAgain = (): void => {
    const { list } = this
    void (list.hasAnswer ? list.reload() : list.refresh())
  }

  openDetail = ({ id }: HallRow): Promise<void> => openPage('/invite-order/detail', { inviteOrderId: id })

  async #load(cursor?: string) {
    const { items, hasMore, nextCursor } = await this.#service.fetchHall({ cursor })
    // Read after the answer has come: had it been read before a wait of 2 seconds, 60 seconds left
    // would end 2 seconds early.
    const now = this.serverNow
    return {
      items: items.map((order) => ({
        id: order.summary.id,
        order,
        deadline: this.#deadlines.of(order, now),
      })),
      next: hasMore ? nextCursor : undefined,
    }
  }

  /** An order that has found its companion leaves at once. */
  #hear({ type, inviteOrderId }: InviteOrderRealtimeEvent): void {
    const id = inviteOrderId.trim()
    if (type !== 'bidSelected' || id === '') return
    const { items } = this.list
    // The rows are replaced only if the order is among them; the reload follows either way.
    if (items.some((row) => row.id === id)) this.list.items = items.filter((row) => row.id !== id)
    void this.list.reload()
  }
}
