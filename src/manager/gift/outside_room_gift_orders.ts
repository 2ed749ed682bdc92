import { Lifetime } from '../../lib_base/controller/lifetime'
import { registry } from '../../lib_base/controller/registry'
import { PaidRequests } from '../../lib_base/net/paid_requests'
import { ClientRequestIdUtil } from '../../lib_base/net/request_id'
import { SendChatGiftResp } from '../../model/gift/chat_gift_models'
import { giftMessageContentForMessage } from '../../model/im/im_custom_messages'
import { isOutgoingMessage } from '../../model/im/im_message_util'
import { systemClock } from '../../platform/clock/clock'
import { ImSessionManager } from '../im/im_session_manager'
import { UserManager } from '../user/user_manager'
import { tellOfLostGift } from './scene_gifts'

export interface OutsideRoomChatGiftSendResult {
  readonly response: SendChatGiftResp
  readonly clientRequestId: string
  /** How many were sent. */
  readonly quantity: number
}

/** One for all pages, so that a gift without an answer is known wherever it is tried again. */
export const outsideRoomGiftOrders = new PaidRequests(
  (what) => ClientRequestIdUtil.build(what, 'chat_gift'),
  systemClock,
  2_000,
)

/** A gift arrives as a message at its giver, too: that one has been given, whatever became of the answer. */
export class OwnGiftMessages extends Lifetime {
  constructor(
    private readonly im: Pick<ImSessionManager, 'messageStream'> = registry.find(ImSessionManager),
    private readonly users: UserManager = registry.find(UserManager),
    private readonly payments = outsideRoomGiftOrders,
  ) {
    super()
  }

  /** The registry calls it when it takes them in. */
  open(): void {
    this.listen(this.im.messageStream, (message) => {
      const gift = giftMessageContentForMessage(message)
      // Who gets it may have signed in on the phone of its giver.
      if (!gift || !isOutgoingMessage(message, this.users.userId)) return
      const { animationResource, animationUrl, clientRequestId, giftCount, giftRecordId } = gift
      const response = new SendChatGiftResp({
        success: true,
        recordId: giftRecordId,
        remainingDiamonds: undefined,
        animationUrl,
        animationResource,
        riskTip: '',
      })
      const given: OutsideRoomChatGiftSendResult = { response, clientRequestId, quantity: giftCount }
      const wasLost = this.payments.hear(clientRequestId, given)
      if (wasLost) tellOfLostGift(this.users)
    })
  }
}
