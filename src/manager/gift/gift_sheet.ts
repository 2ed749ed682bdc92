import { type OpenSheetOptions, openSheet } from '../../lib_base/routers/open_page'
import type { ChatGiftItem, SendChatGiftResp } from '../../model/gift/chat_gift_models'
import type { LiveRoomSeatData } from '../../model/live_room/room/live_room_records'
import { OutsideRoomGifts } from './outside_room_gifts'

/** What the gift sheet offers, and how it gives it away. */
export interface GiftCounter {
  /** The gifts that can be shown at once. */
  readonly cachedGifts: readonly ChatGiftItem[]
  /** Undefined when nobody is signed in. */
  readonly balanceDiamonds?: number
  refreshGifts(): Promise<readonly ChatGiftItem[]>
  /** Fails with a text for the user. Outside voice rooms nobody is chosen: the counter knows who gets it. */
  sendGift(gift: ChatGiftItem, quantity: number, chosen: ChosenReceivers): Promise<SendChatGiftResp>
}

export interface ChosenReceivers {
  readonly userIds: readonly string[]
  /** They are all whom the sheet shows: the gift goes to those of them who are still there. */
  readonly isEveryone: boolean
}

export interface GiftSheetArgs {
  readonly counter: GiftCounter
  /** In a voice room: the seats of those whom the user can choose, the host's first. */
  readonly receivers?: readonly LiveRoomSeatData[]
  /** Whom the sheet is opened for; '' for no one in particular. */
  readonly initialReceiverId?: string
}

declare module '../../lib_base/routers/open_page' {
  interface NamedSheets {
    '/gift/sheet': (args: GiftSheetArgs) => void
  }
}

/** Gifts for somebody outside voice rooms, such as in their space. */
export const showGiftSheet = (receiverId: string, options?: OpenSheetOptions): Promise<void> =>
  openSheet('/gift/sheet', { counter: new OutsideRoomGifts(() => receiverId) }, options)

/**
 * Gifts for people on the seats of a voice room. The counter's `sendGift` checks the chosen ones against the seats as
 * they are then, not as they were when the sheet opened.
 */
export const showLiveRoomGiftSheet = (
  args: GiftSheetArgs & Required<Pick<GiftSheetArgs, 'receivers'>>,
  options?: OpenSheetOptions,
): Promise<void> => openSheet('/gift/sheet', args, { barrierLabel: '语音厅送礼', ...options })
