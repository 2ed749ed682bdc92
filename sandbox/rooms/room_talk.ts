import { isLongerThan } from '../../src/lib_base/util/characters'
import { readInt, readText, readTextList } from '../../src/lib_base/util/record_reader'
import { Accounts } from '../accounts/accounts'
import { ApiError } from '../core/api'
import type { Sandbox } from '../core/sandbox'
import { Decorations } from '../decorations/decorations'
import { type GiftRecord, Gifts } from '../gifts/gifts'
import { Diamonds } from '../wallet/diamonds'
import { isForbidden } from './forbidden_words'
import { type Room, seatIndexOf } from './room'
import { RoomView } from './room_view'
import { Rooms } from './rooms'
import type { RoomCommand } from './seats'

/** What people say in a room, and what they give each other there. */
export class RoomTalk {
  readonly #sandbox: Sandbox
  readonly #accounts: Accounts
  readonly #gifts: Gifts
  readonly #rooms: Rooms
  readonly #view: RoomView

  constructor(sandbox: Sandbox) {
    this.#sandbox = sandbox
    this.#accounts = sandbox.service(Accounts)
    this.#gifts = sandbox.service(Gifts)
    this.#rooms = sandbox.service(Rooms)
    this.#view = sandbox.service(RoomView)
  }

  say({ roomId, userId, body }: RoomCommand): object {
    const room = this.#rooms.entered(roomId, userId)
    const content = readText(body.content)
    if (this.#accounts.find(userId)?.banInfo?.banSendMsg) throw new ApiError(403, '你已被禁言')
    if (content === '' || isLongerThan(content, 50)) throw new ApiError(400, '消息内容不正确')
    if (isForbidden(content)) throw new ApiError(400, '消息包含违规内容')
    const sender = this.#sender(userId)
    const told = this.#rooms.tell(room, {
      type: 'SEND_MESSAGE',
      actorUserId: userId,
      message: `${sender.senderNickname}：${content}`,
      payload: { ...sender, content },
    })
    return { ...sender, ...told, content, senderUserId: userId }
  }

  /** Charges the sender once for each receiver. The same request again gets the same answer. */
  give({ roomId, userId, body }: RoomCommand): object {
    const room = this.#rooms.entered(roomId, userId)
    const clientRequestId = readText(body.clientRequestId)
    const chosenIds = [...new Set(readTextList(body.receiverUserIds))]
    // A gift to all seats passes over the sender, who may sit on one.
    const receiverIds = chosenIds.length > 1 ? chosenIds.filter((id) => id !== userId) : chosenIds
    if (clientRequestId === '' || receiverIds.length === 0) throw new ApiError(400, '请选择收礼对象')
    const given = receiverIds.map((receiverId) =>
      this.#gifts.give(userId, {
        giftId: readText(body.giftId),
        receiverId,
        quantity: readInt(body.quantity),
        giftScene: 'VOICE_ROOM',
        sourceScene: 'LIVE_ROOM',
        sourceId: roomId,
        // An id for each receiver, so that one request can reach several people.
        clientRequestId: `${clientRequestId}:${receiverId}`,
      }),
    )
    const records = given.map(({ record }) => record)
    const fresh = given.filter(({ isNew }) => isNew).map(({ record }) => record)
    if (fresh.some(({ receiverId }) => seatIndexOf(room, receiverId) < 0))
      throw new ApiError(409, '收礼用户已变化，请重新选择')
    const told =
      fresh.length > 0 ? this.#announce(room, userId, fresh, clientRequestId) : { room, event: undefined }
    const { animationResource } = records[0]?.gift ?? {}
    return {
      success: true,
      recordIds: records.map(({ id }) => id),
      remainingDiamonds: this.#sandbox.service(Diamonds).balance(userId),
      animationResource,
      event: told.event,
      roomPatch: this.#view.head(told.room),
      seatPatches: this.#view.seats(told.room),
      sessionRevision: String(told.room.revision),
      riskTip: this.#gifts.riskTipFor(userId),
    }
  }

  #announce(room: Room, userId: string, records: readonly GiftRecord[], clientRequestId: string) {
    const [first] = records
    if (!first) throw new ApiError(400, '请选择收礼对象')
    const { gift, quantity } = first
    const sender = this.#sender(userId)
    const receiverNicknames = records.map(({ receiverId }) => this.#accounts.find(receiverId)?.nickname ?? '')
    const charm = { ...room.charm }
    for (const { receiverId, totalCostDiamond } of records) {
      charm[receiverId] = (charm[receiverId] ?? 0) + totalCostDiamond
    }
    const heat = room.heat + records.reduce((sum, { totalCostDiamond }) => sum + totalCostDiamond, 0)
    return this.#rooms.change(
      room.id,
      { charm, heat },
      {
        type: 'SEND_GIFT',
        actorUserId: userId,
        message: `${sender.senderNickname} 送给 ${receiverNicknames.join('、')} ${gift.name} ×${quantity}`,
        highlightText: gift.name,
        payload: {
          ...sender,
          giftId: gift.id,
          giftName: gift.name,
          giftIcon: gift.icon,
          quantity,
          receiverNicknames,
          receiverUserIds: records.map(({ receiverId }) => receiverId),
          recordIds: records.map(({ id }) => id),
          clientRequestId,
          animationResource: gift.animationResource,
        },
      },
    )
  }

  #sender(userId: string) {
    const { nickname, avatar, gender, avatarFrame } = this.#view.person(userId)
    return {
      senderNickname: nickname,
      senderAvatar: avatar,
      senderGender: gender,
      senderAvatarFrame: avatarFrame,
      senderChatBubble: this.#sandbox.service(Decorations).wornLook(userId, 'CHAT_BUBBLE'),
    }
  }
}
