import { Companions } from '../../sandbox/companions/companions'
import { InviteOrders } from '../../sandbox/invite_orders/invite_orders'
import { GiftSheetLogic } from '../../src/logic/gift/gift_sheet_logic'
import { DiamondWalletLogic } from '../../src/logic/wallet/diamond_wallet_logic'
import { GiftCatalogManager } from '../../src/manager/gift/gift_catalog_manager'
import { OutsideRoomGifts } from '../../src/manager/gift/outside_room_gifts'
import { AppChatGiftApiService } from '../../src/service/gift/chat_gift_api_service'
import { companionsFor } from '../support/invite_wish'
import type { Acts } from './walks'
import type { WishPhone } from './wish_phone'
import { type On, screens } from './wish_screens'

/** What leads on from the first page. */
const buyerAtHome: Acts<On> = {
  'wishes for somebody': [6, ({ window }) => window.push('/invite-order/create')],
  'looks at the newest wish': [
    3,
    ({ window }) => {
      const { purchases, town, userId } = window.phone
      const [newest] = town.sandbox.service(InviteOrders).of(userId)
      if (!newest) return
      purchases.see('INVITE_ORDER')
      window.push('/invite-order/detail', { inviteOrderId: newest.id })
    },
  ],
  'looks for a gift': [
    5,
    ({ window }) => {
      const { options, payments, phone } = window
      const api = new AppChatGiftApiService(options.api)
      // In the chat, where those that they gave before stand.
      phone.purchases.see('GIFT')
      const [receiverId] = companionsFor(phone.town.sandbox, 'canyon')
      const counter = new OutsideRoomGifts(() => receiverId!, {
        api,
        users: options.users,
        payments: payments.gifts,
        catalogue: new GiftCatalogManager({ ...options, api }),
      })
      window.page.navigator.show({ kind: 'sheet', name: '/gift/sheet', args: { counter } })
    },
  ],
  'looks at a companion’s price': [
    5,
    ({ window }) => {
      const [skill] = window.phone.town.sandbox.service(Companions).publishedSkills()
      window.push('/orders/confirm', {
        companionUserId: skill!.userId,
        companionSkillId: skill!.id,
        serviceItemId: skill!.published.serviceItems[0]!.id,
      })
    },
  ],
  'opens the wallet': [5, ({ window }) => window.push('/wallet/diamond')],
}
const companionAtHome: Acts<On> = {
  'looks at the newest wish': [
    10,
    ({ window }) => {
      const [newest] = window.phone.town.sandbox.service(InviteOrders).open()
      if (newest) window.push('/invite-order/detail', { inviteOrderId: newest.id })
    },
  ],
}

const inDialog: Acts<On> = {
  agrees: [10, ({ route }) => route.close(true)],
}

const onLine: Acts<On> = {
  'loses the line': [1, ({ window }) => window.phone.setNetwork(false)],
  'hears nothing any more': [1, ({ window }) => window.phone.line.set('dead')],
}
const offLine: Acts<On> = { 'has a line again': [5, ({ window }) => window.phone.setNetwork(true)] }
const withApp: Acts<On> = {
  'goes back': [2, ({ window }) => window.page.navigator.back()],
  'loads the app anew': [1, ({ window }) => window.phone.reload()],
}

/** The button on a page that couldn’t be loaded. */
export const loadAgain = 'loads it again'

/** What somebody can do now: it depends on what their phone shows. */
export function actsOf({ isCompanion, line, window }: WishPhone): Acts<On> {
  const { top } = window
  const logic = window.logicOf(top)
  const withLine = line.isOpen ? onLine : offLine
  // Whoever goes away meanwhile takes it that the gift is given, or the diamonds are paid.
  if (logic instanceof GiftSheetLogic && logic.isSending) return withLine
  if (logic instanceof DiamondWalletLogic && logic.recharge.isRunning) return withLine
  const always = { ...withApp, ...withLine }
  if (top.kind === 'dialog') return { ...inDialog, ...always }
  if (top.name === '/home') return { ...(isCompanion ? companionAtHome : buyerAtHome), ...always }
  const screen = screens[top.name]
  if (!screen || logic?.isBusy) return always
  return logic?.isError
    ? { [loadAgain]: [10, () => screen.loadAgain?.(logic)], ...always }
    : { ...screen.acts, ...always }
}

export function act(phone: WishPhone, what: string): void {
  const { window } = phone
  const { top } = window
  const run = actsOf(phone)[what]?.[1]
  if (!run) throw new Error(`${phone.name} can’t do that before ${top.name}: ${what}`)
  window.run(() => run({ logic: window.logicOf(top), route: top, window }))
}
