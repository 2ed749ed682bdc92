import type { BaseLogic } from '../../src/lib_base/controller/base_logic'
import { PaidRequests } from '../../src/lib_base/net/paid_requests'
import { OpenedPage } from '../../src/lib_base/routers/opened_page'
import type { Route } from '../../src/lib_base/routers/route'
import { OwnGiftMessages } from '../../src/manager/gift/outside_room_gift_orders'
import { InviteOrderImNotificationCoordinator } from '../../src/manager/invite_order/invite_order_im_notification_coordinator'
import { nextMicros } from '../../src/platform/clock/clock'
import { AppWindow } from '../support/near/app_window'
import type { WishPhone } from './wish_phone'
import { screens } from './wish_screens'

const newPayments = (hearMs?: number) => new PaidRequests(() => `order_${nextMicros()}`, undefined, hearMs)

/** A window in which people wish, order, give and pay: for each page that is open there is its controller. */
export class WishWindow extends AppWindow {
  declare readonly phone: WishPhone
  /** What the controllers work with. */
  readonly options
  /** They know what was paid without an answer until the window loads anew. */
  readonly payments = { wishes: newPayments(), orders: newPayments(), gifts: newPayments(2_000) }
  readonly #opened = new WeakMap<Route, OpenedPage>()

  constructor(phone: WishPhone) {
    super(phone)
    const { api, page, users } = this
    this.options = { api, clock: page.clock, users, preferences: phone.preferencesOf(page) }
  }

  override open(): void {
    const { im, page, payments, phone, users } = this
    page.toastStream.listen((text) => phone.read(text))
    page.navigator.observe({
      pushed: (route) => this.#show(route),
      replaced: (_, route) => this.#show(route),
    })
    this.run(() => {
      page.registry.put(InviteOrderImNotificationCoordinator, new InviteOrderImNotificationCoordinator(im))
      new OwnGiftMessages(im, users, payments.gifts).open()
    })
    super.open()
    this.push('/home')
  }

  #show(route: Route): void {
    const load = async () => ({ ...screens[route.name]?.page(this), view: () => null })
    const opened = new OpenedPage(route, { name: route.name, load })
    this.#opened.set(route, opened)
    void opened.load()
  }

  push(name: string, args?: unknown): void {
    this.run(() => void this.page.navigator.push(name, args, { allowDuplicates: true }))
  }

  /** The page, sheet or dialog that the user looks at. */
  get top(): Route {
    return this.page.navigator.top!
  }

  logicOf(route: Route): BaseLogic | undefined {
    const content = this.#opened.get(route)?.content
    return typeof content === 'object' ? content.logic : undefined
  }
}
