import type { PaidRequests } from '../../lib_base/net/paid_requests'
import { type ChatGiftItem, SendChatGiftReq, type SendChatGiftResp } from '../../model/gift/chat_gift_models'
import { AppChatGiftApiService } from '../../service/gift/chat_gift_api_service'
import type { UserManager } from '../user/user_manager'
import { type OutsideRoomChatGiftSendResult, outsideRoomGiftOrders } from './outside_room_gift_orders'
import { keepBalance, SceneGifts, type SceneGiftsOptions } from './scene_gifts'

const giftScene = 'OUTSIDE_ROOM'

/** Gives somebody a gift outside voice rooms. Fails with a text for the user; once it is paid, nothing fails. */
export async function sendOutsideRoomChatGift(
  gift: Pick<ChatGiftItem, 'id'>,
  count: number,
  receiver: string,
  users: UserManager,
  { api = new AppChatGiftApiService(), payments = outsideRoomGiftOrders }: OutsideRoomGiftsOptions = {},
): Promise<OutsideRoomChatGiftSendResult> {
  const [receiverId, giftId] = [receiver.trim(), gift.id.trim()]
  if (receiverId === '') throw new Error('缺少聊天对象，暂时无法送礼')
  if (giftId === '') throw new Error('请选择礼物')
  if (!users.isLogin) throw new Error('请先登录后再送礼')
  const quantity = Math.min(5, Math.max(1, count))
  const { session } = users
  const sent = await payments.send(users.userId, [receiverId, giftId, quantity], async (clientRequestId) => {
    const order = { giftId, receiverId, quantity, giftScene, sourceScene: 'CHAT', sourceId: receiverId }
    const response = await api.sendGift(new SendChatGiftReq({ ...order, clientRequestId }))
    return { response, clientRequestId, quantity }
  })
  keepBalance(users, session, sent.response.remainingDiamonds)
  return sent
}

export interface OutsideRoomGiftsOptions extends SceneGiftsOptions {
  readonly api?: Pick<AppChatGiftApiService, 'sendGift'>
  readonly payments?: PaidRequests
}

/** The gifts that one person can be given outside voice rooms. */
export class OutsideRoomGifts extends SceneGifts {
  constructor(
    private readonly receiverId: () => string,
    private readonly options: OutsideRoomGiftsOptions = {},
  ) {
    super(giftScene, options)
  }

  async sendGift(gift: ChatGiftItem, quantity: number): Promise<SendChatGiftResp> {
    return (await this.give(gift, quantity)).response
  }

  protected give(gift: ChatGiftItem, quantity: number): Promise<OutsideRoomChatGiftSendResult> {
    return sendOutsideRoomChatGift(gift, quantity, this.receiverId(), this.users, this.options)
  }
}
