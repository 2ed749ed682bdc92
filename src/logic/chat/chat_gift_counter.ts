/*
 * Pays for a gift and puts it into the chat without waiting for the back end's message of it.
 * `sendGift` first asks the chat whether one may send, then lets the base class pay, and builds a
 * message of its own from the answer. That message becomes a row, unless the back end's is there
 * already, and is handed to the effects. Failures up to the payment reach the caller; later ones
 * are only logged.
 */
import { logger } from '../../lib_base/log/x_log'
import type { OutsideRoomChatGiftSendResult } from '../../manager/gift/outside_room_gift_orders'
import { OutsideRoomGifts, type OutsideRoomGiftsOptions } from '../../manager/gift/outside_room_gifts'
import type { ChatGiftItem, SendChatGiftResp } from '../../model/gift/chat_gift_models'
import { buildImLocalMessageExtra } from '../../model/im/im_custom_messages'
import { ImMessageIdentifier } from '../../model/im/im_identifiers'
import { type Clock, systemClock } from '../../platform/clock/clock'
import { type ImMessage, newMessage } from '../../platform/im/im_message'
import type { ChatDetail } from './chat_detail'
import { findSameMessage } from './chat_message_row'

interface ChatGiftCounterOptions extends OutsideRoomGiftsOptions {
  readonly clock?: Pick<Clock, 'now'>
}

/** Gifts for whom one talks to. Each stands in the chat, and plays, as soon as it is paid. */
export class ChatGiftCounter extends OutsideRoomGifts {
  readonly #clock: Pick<Clock, 'now'>

  constructor(
    private readonly chat: ChatDetail,
    options: ChatGiftCounterOptions = {},
  ) {
    // Passed as a function, so the target is read from the chat when it is needed.
    super(() => chat.targetUserId, options)
    this.#clock = options.clock ?? systemClock
  }

  override async sendGift(gift: ChatGiftItem, count: number): Promise<SendChatGiftResp> {
    const { chat } = this
    // Thrown before anything is paid, with a text that is fit for the user. A block or a lost
    // connection stops gifts just as it stops texts.
    if (chat.sendUnavailableReason !== '') throw new Error(chat.sendUnavailableReason)
    const sent = await this.give(gift, count)
    try {
      // The user may have left while the payment was under way. The gift then gets no local row,
      // but the answer is still returned.
      if (chat.isAlive) this.#show(this.#messageOf(gift, sent))
    } catch (error) {
      // The gift is paid: whatever goes wrong here must not look as if it weren't.
      const about = `targetUserId=${chat.targetUserId} giftId=${gift.id} recordId=${sent.response.recordId}`
      logger.error(`聊天本地礼物消息创建失败: ${about}`, { error })
    }
    return sent.response
  }

  /** The back end tells both people of the gift: its message takes this one's place, unless it was faster. */
  #show(message: ImMessage): void {
    const { giftEffects, messages, sending } = this.chat
    const row = messages.rowOf(message)
    // If the back end's message was faster, its row stays, and the gift isn't counted as a local
    // send.
    if (!findSameMessage(messages.rows, row)) {
      messages.upsertMessage(row)
      sending.countLocalSend()
    }
    // Called in both cases: the player knows what it has played and leaves out a gift it had from
    // the faster message.
    giftEffects.playNew(row)
  }

  #messageOf(
    gift: ChatGiftItem,
    { clientRequestId, quantity, response }: OutsideRoomChatGiftSendResult,
  ): ImMessage {
    const { conversation, messages, peerProfile, targetUserId } = this.chat
    const { displayName, avatar, userId } = this.users.user
    const { recordId } = response
    // Address and resource are taken from the same source, so they can't contradict each other.
    const effect = response.animationResource.isValid ? response : gift
    // With the record `r1` the key is `chat_gift_record_r1`. An answer without a record falls back
    // to the id of the request.
    const localKey = recordId ? `chat_gift_record_${recordId}` : `chat_gift_request_${clientRequestId}`
    // The fields below override those of the new message. Both ids go along, so the back end's
    // message can be matched even if the answer had no record. With a last row sent at 5000 and a
    // clock at 4000, `sentTime` becomes 5001.
    return {
      ...newMessage(conversation),
      messageType: 'nativeCustom',
      messageIdentifier: ImMessageIdentifier.gift,
      fields: {
        giftRecordId: recordId,
        clientRequestId,
        giftId: gift.id,
        giftName: gift.displayName,
        giftIcon: gift.icon,
        animationUrl: effect.animationUrl,
        animationResource: effect.animationResource.toJson(),
        giftCount: quantity,
        giftPriceDiamond: gift.priceDiamond,
        senderId: userId,
        senderName: displayName,
        senderAvatar: avatar,
        receiverId: targetUserId,
        receiverName: peerProfile?.displayName ?? targetUserId,
        receiverAvatar: peerProfile?.avatar,
        giftScene: 'OUTSIDE_ROOM',
        sourceScene: 'CHAT',
        sourceId: targetUserId,
      },
      localExtra: buildImLocalMessageExtra(localKey),
      senderUserId: userId,
      // On a phone whose clock is slow it would stand above what came before.
      sentTime: Math.max(this.#clock.now(), (messages.rows.at(-1)?.sentAt ?? 0) + 1),
      sentStatus: 'sent',
    }
  }
}
