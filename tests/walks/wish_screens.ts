import type { BaseLogic } from '../../src/lib_base/controller/base_logic'
import type { Page } from '../../src/lib_base/routers/page_entry'
import type { Route } from '../../src/lib_base/routers/route'
import { GiftSheetLogic } from '../../src/logic/gift/gift_sheet_logic'
import { InviteOrderConfirmLogic } from '../../src/logic/invite_order/invite_order_confirm_logic'
import { InviteOrderDetailLogic } from '../../src/logic/invite_order/invite_order_detail_logic'
import { InviteOrderPublishLogic } from '../../src/logic/invite_order/invite_order_publish_logic'
import { OrderConfirmLogic } from '../../src/logic/order/order_confirm_logic'
import { DiamondWalletLogic } from '../../src/logic/wallet/diamond_wallet_logic'
import {
  type InviteOrderConfirmRouteArgs,
  InviteOrderDetailRouteArgs,
} from '../../src/model/invite_order/invite_order_route_args'
import { OrderConfirmRouteArgs } from '../../src/model/order/order_confirm_route_args'
import { publishOrRecharge } from '../../src/page/invite_order/invite_publish_dialogs'
import type { DiamondPaymentGateways } from '../../src/service/payment/diamond_payment_gateway'
import { wishFor } from '../support/invite_wish'
import type { Payment } from './payment_app'
import type { Acts } from './walks'
import type { WishWindow } from './wish_window'

/** Somebody before a page of the app. */
export interface On<Logic = unknown> {
  readonly logic: Logic
  readonly route: Route
  readonly window: WishWindow
}

/** A page that buyers or companions use, without its view. */
interface Screen<Logic extends BaseLogic> {
  /** Makes its controller as the app does. */
  readonly page: (window: WishWindow) => Omit<Page<Logic>, 'view'>
  /** What the button does that stands in place of a content that couldn’t be loaded. */
  readonly loadAgain?: (logic: Logic) => unknown
  /** What people do there. */
  readonly acts: Acts<On<Logic>>
}

const screen = <Logic extends BaseLogic>(given: Screen<Logic>) => given

const twice =
  <On>(act: (on: On) => unknown) =>
  (on: On) =>
    Promise.all([act(on), act(on)])

// Wishes

const { skillId, levelOneId, levelTwoId } = wishFor('canyon')
const usual = { initialSkillId: skillId, initialLevelOneId: levelOneId, initialLevelTwoId: levelTwoId }

const form = screen({
  page: ({ options, payments }) => ({
    share: (route) => ({ as: InviteOrderPublishLogic, tag: InviteOrderPublishLogic.tagOf(route) }),
    create: (route) => new InviteOrderPublishLogic(usual, route, { ...options, payments: payments.wishes }),
  }),
  loadAgain: (logic) => logic.loadFormConfig(),
  acts: {
    'goes on': [
      10,
      ({ logic }) => {
        // After a wish the form begins anew.
        if (!logic.draft.levelTwo) wantSomethingElse(logic)
        return logic.goOn()
      },
    ],
    'wants something else': [3, ({ logic }) => wantSomethingElse(logic)],
  },
})

function wantSomethingElse(logic: InviteOrderPublishLogic): void {
  const skill = logic.formConfig?.skills.find((each) => each.skillId === skillId)
  const levelOne = skill?.levelOneOptions[0]
  const chosen = logic.draft.levelTwo?.levelTwoId
  const other = levelOne?.levelTwoOptions.find((each) => each.levelTwoId !== chosen)
  if (other) logic.selectHierarchy(skill!, levelOne!, other)
}

const confirmation = screen({
  page: () => ({
    create: (route) => {
      const args = route.args as InviteOrderConfirmRouteArgs
      return new InviteOrderConfirmLogic(args, InviteOrderPublishLogic.borrow(route, args.publishTag)!)
    },
  }),
  acts: {
    publishes: [10, ({ logic, route }) => publishOrRecharge(logic, route)],
    'publishes by two taps': [3, twice(({ logic, route }) => publishOrRecharge(logic, route))],
    'takes a coupon or gives it back': [
      4,
      ({ logic: { preview, publisher } }) => {
        const [coupon] = preview.couponPreview.availableCoupons
        return publisher.chooseConfirmCoupon(publisher.selectedCouponId ? '' : coupon?.id)
      },
    ],
  },
})

const isOwnAndOpen = ({ detail }: InviteOrderDetailLogic) => detail?.summary.isMine && detail.summary.isOpen
const offersOf = (logic: InviteOrderDetailLogic) => (isOwnAndOpen(logic) ? logic.detail!.bids : [])

const wish = screen({
  page: ({ options }) => ({
    create: (route) =>
      new InviteOrderDetailLogic(InviteOrderDetailRouteArgs.tryParse(route.args)!, route, options),
  }),
  loadAgain: (logic) => logic.loadDetail(),
  acts: {
    'takes a bid': [8, ({ logic }) => offersOf(logic).slice(0, 1).map(logic.selectBid)],
    'takes two bids': [2, ({ logic }) => offersOf(logic).slice(0, 2).map(logic.selectBid)],
    withdraws: [3, ({ logic }) => isOwnAndOpen(logic) && logic.cancelOrder('tryOut')],
    bids: [8, ({ logic }) => logic.detail?.canBid && logic.bidding.submitText('我来')],
    'bids by two taps': [3, twice(({ logic }) => logic.detail?.canBid && logic.bidding.submitQuick())],
  },
})

// What else costs money

const gifts = screen({
  page: () => ({ create: (route) => new GiftSheetLogic(route) }),
  loadAgain: (logic) => logic.load(),
  acts: {
    gives: [10, ({ logic }) => logic.send()],
    'gives by two taps': [3, twice(({ logic }) => logic.send())],
    'wants one more or less': [
      2,
      ({ logic }) => {
        logic.quantity = 3 - logic.quantity
      },
    ],
  },
})

const order = screen({
  page: ({ options, payments }) => ({
    create: (route) => {
      const args = OrderConfirmRouteArgs.tryParse(route.args)!
      return new OrderConfirmLogic(args, { ...options, route, payments: payments.orders })
    },
  }),
  loadAgain: (logic) => logic.loadQuote(),
  acts: {
    orders: [10, ({ logic }) => logic.tapPrimaryButton()],
    'orders by two taps': [3, twice(({ logic }) => logic.tapPrimaryButton())],
    'wants something else': [
      2,
      ({ logic }) => {
        const chosen = logic.selectedServiceOption?.serviceItemId
        const other = logic.serviceOptions.find(({ serviceItemId }) => serviceItemId !== chosen)
        return other && logic.selectService(other)
      },
    ],
    'takes a coupon': [
      3,
      ({ logic }) => logic.chooseCoupon(logic.quote?.couponPreview.availableCoupons[0]?.id),
    ],
  },
})

const recharge =
  (payment: Payment) =>
  ({ logic, window: { phone } }: On<DiamondWalletLogic>) => {
    if (!logic.canSubmit) return undefined
    phone.paymentApp.next = payment
    return logic.submitRecharge()
  }

const wallet = screen({
  page: ({ options, phone: { paymentApp } }) => {
    const gateways: DiamondPaymentGateways = new Map([
      ['wechatApp', paymentApp],
      ['alipayApp', paymentApp],
    ])
    return { create: () => new DiamondWalletLogic({ ...options, gateways }) }
  },
  loadAgain: (logic) => logic.loadInitial(),
  acts: {
    pays: [10, recharge('pays')],
    'pays and stays there': [3, recharge('pays and stays there')],
    'changes their mind': [2, recharge('changes their mind')],
  },
})

// biome-ignore lint/suspicious/noExplicitAny: the table holds pages of every controller
export const screens: Readonly<Record<string, Screen<any>>> = {
  '/invite-order/create': form,
  '/invite-order/confirm': confirmation,
  '/invite-order/detail': wish,
  '/gift/sheet': gifts,
  '/orders/confirm': order,
  '/wallet/diamond': wallet,
}
