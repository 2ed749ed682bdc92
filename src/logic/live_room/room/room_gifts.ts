import { PaidRequests } from '../../../lib_base/net/paid_requests'
import { ClientRequestIdUtil } from '../../../lib_base/net/request_id'
import type { ChosenReceivers } from '../../../manager/gift/gift_sheet'
import {
  keepBalance,
  SceneGifts,
  type SceneGiftsOptions,
  tellOfLostGift,
} from '../../../manager/gift/scene_gifts'
import { type ChatGiftItem, SendChatGiftResp } from '../../../model/gift/chat_gift_models'
import type { LiveRoomChatroomEvent } from '../../../model/live_room/events/live_room_chatroom_event'
import { readLiveRoomGiftEvent } from '../../../model/live_room/events/live_room_gift_event'
import type { LiveRoomSeatData } from '../../../model/live_room/room/live_room_records'
import { isTaken } from '../../../model/live_room/room/live_room_seats'
import type { Audio11SeatRoomViewData } from '../../../model/live_room/room/live_room_view_data'
import { LiveRoomGiftSendResp } from '../../../model/live_room/session/live_room_replies'
import type { LiveRoomEffectResource } from '../../../model/media/live_room_effect'
import { LiveRoomEffectOverlayItem } from '../../../model/media/live_room_effect_overlay_item'
import { systemClock } from '../../../platform/clock/clock'
import type { LiveRoomGifts } from '../live_room'
import type { LiveRoomContext, LiveRoomEventFollower } from '../live_room_context'
import type { RoomEffects } from './room_effects'
import type { RoomFeed } from './room_feed'

/** One for all rooms, so that a gift without an answer is known wherever it is tried again. */
const payments = new PaidRequests((what) => ClientRequestIdUtil.build(what, 'vr_gift'), systemClock, 2_000)

/** Gifts for those on the seats. Everybody in the room reads of each, and sees it play. */
export class RoomGifts extends SceneGifts implements LiveRoomGifts, LiveRoomEventFollower {
  constructor(
    private readonly room: LiveRoomContext,
    private readonly feed: Pick<RoomFeed, 'addEventLine'>,
    private readonly effects: Pick<RoomEffects, 'play'>,
    options: SceneGiftsOptions = {},
  ) {
    super('VOICE_ROOM', options)
  }

  get receivers(): readonly LiveRoomSeatData[] {
    const { currentAudioRoom } = this.room
    return currentAudioRoom ? resolveVoiceRoomGiftReceivers(currentAudioRoom) : []
  }

  async sendGift(gift: ChatGiftItem, count: number, chosen: ChosenReceivers): Promise<SendChatGiftResp> {
    const { room } = this
    const { roomId } = room.currentRoom.summary
    if (!room.canUseRoomInteractions(roomId)) throw new Error('房间已关播，暂时无法送礼')
    const receiverUserIds = this.#receiversOf(chosen)
    const giftId = gift.id.trim()
    if (giftId === '') throw new Error('请选择礼物')
    const quantity = Math.min(9999, Math.max(1, count))
    const { session } = this.users
    const order = { giftId, quantity, receiverUserIds }
    const what = [roomId, receiverUserIds.join('_'), giftId, quantity]
    const { answer, clientRequestId } = await payments.send(
      this.users.userId,
      what,
      async (clientRequestId) => ({
        answer: await room.session.commands.sendGift({ ...order, clientRequestId }),
        clientRequestId,
      }),
    )
    const { success, recordIds, remainingDiamonds, riskTip, event } = answer
    const shown = answer.animationResource.isValid ? answer : gift
    if (success) {
      keepBalance(this.users, session, remainingDiamonds)
      const told = { eventId: event?.eventId ?? '', createdAtMillis: event?.createdAtMillis ?? 0 }
      const known = { ...told, clientRequestId, recordIds, giftId }
      if (room.currentRoom.summary.roomId === roomId) {
        this.effects.play(this.#effectOf(known, shown.animationResource), 'local_gift')
      }
    }
    return new SendChatGiftResp({
      success,
      recordId: recordIds[0] ?? '',
      remainingDiamonds,
      animationUrl: answer.animationUrl || gift.animationUrl,
      animationResource: shown.animationResource,
      riskTip,
    })
  }

  /** Those who are still there: the sheet may have been open for a while. Who has come since isn't paid for. */
  #receiversOf({ userIds, isEveryone }: ChosenReceivers): readonly string[] {
    const chosen = userIds.map((userId) => userId.trim()).filter((id) => id !== '')
    const there = this.receivers.map(({ userId }) => userId.trim())
    const receivers = there.filter((userId) => chosen.includes(userId))
    if (!isEveryone && receivers.length < chosen.length) throw new Error('收礼用户已变化，请重新选择')
    if (receivers.length === 0) throw new Error('请选择收礼对象')
    return receivers
  }

  onEvent(event: LiveRoomChatroomEvent): void {
    if (event.type !== 'sendGift') return
    if (event.actorUserId === this.room.state.snapshot?.selfUserId) this.#hearOfOwn(event)
    const { text, giftId, icon, ...sender } = readLiveRoomGiftEvent(event, this.cachedGifts)
    if (text === '') return
    this.feed.addEventLine(event, { kind: 'gift', text, giftIconAsset: icon, ...sender })
    const { eventId, createdAtMillis, giftClientRequestId: clientRequestId, giftRecordIds } = event
    const known = { eventId, createdAtMillis, clientRequestId, recordIds: giftRecordIds, giftId }
    this.effects.play(this.#effectOf(known, event.effectBundle.fullScreenResource), 'chatroom_gift')
  }

  /** The room tells of the user's own gift: it has been given, whatever became of the answer. */
  #hearOfOwn({
    giftClientRequestId: clientRequestId,
    giftRecordIds: recordIds,
  }: LiveRoomChatroomEvent): void {
    const answer = LiveRoomGiftSendResp.fromJson({ success: true, recordIds })
    const wasLost = payments.hear(clientRequestId, { answer, clientRequestId })
    if (wasLost) tellOfLostGift(this.users)
  }

  #effectOf(known: KnownGift, resource: LiveRoomEffectResource): LiveRoomEffectOverlayItem {
    const createdAtMillis = known.createdAtMillis || this.room.roomNow()
    const id = `gift:${keyOf({ ...known, createdAtMillis }, resource)}`
    return LiveRoomEffectOverlayItem.giftFullScreen(id, resource, createdAtMillis)
  }
}

/** Those who sit, a seat each, the host first. */
export function resolveVoiceRoomGiftReceivers({
  hostSeat,
  seats,
}: Pick<Audio11SeatRoomViewData, 'hostSeat' | 'seats'>): readonly LiveRoomSeatData[] {
  const taken = [hostSeat, ...seats].filter((seat) => isTaken(seat) && seat.userId.trim() !== '')
  const firstOf = ({ userId }: LiveRoomSeatData) => taken.find((seat) => seat.userId.trim() === userId.trim())
  return taken.filter((seat) => seat === firstOf(seat))
}

interface KnownGift {
  readonly recordIds: readonly string[]
  readonly clientRequestId: string
  readonly eventId: string
  readonly giftId: string
  readonly createdAtMillis: number
}

/** The answer to whoever gives it and the event that all get tell of one gift: they have the same key. */
function keyOf(gift: KnownGift, resource: LiveRoomEffectResource): string {
  const { recordIds, clientRequestId, eventId, giftId, createdAtMillis } = gift
  if (recordIds.length > 0) return `records:${[...new Set(recordIds)].sort().join('|')}`
  if (clientRequestId !== '') return `client:${clientRequestId}`
  if (eventId !== '') return `event:${eventId}`
  const moment = Math.floor(createdAtMillis / 3_000)
  return giftId === '' ? `resource:${resource.url}:${moment}` : `gift:${giftId}:${moment}`
}
