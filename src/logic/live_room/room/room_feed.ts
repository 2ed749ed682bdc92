import type { UserManager } from '../../../manager/user/user_manager'
import type { LiveRoomChatroomEvent } from '../../../model/live_room/events/live_room_chatroom_event'
import {
  appendLiveRoomMessage,
  clearLiveRoomPublicMessages,
  copyLiveRoomWithMessageFeed,
} from '../../../model/live_room/room/live_room_entry_preview'
import type { LiveRoomMessageItem } from '../../../model/live_room/room/live_room_records'
import type { LiveRoomViewData } from '../../../model/live_room/room/live_room_view_data'
import type { LiveRoomMessageSendResp } from '../../../model/live_room/session/live_room_replies'
import { type Clock, nextMicros, systemClock } from '../../../platform/clock/clock'
import type { LiveRoomContext, LiveRoomEventFollower } from '../live_room_context'
import { ownSender } from './own_sender'
import { RecentKeys } from './recent_keys'

const usualFeedLimit = 50

export interface RoomNotice {
  readonly text: string
  /** The part of the text that stands out. */
  readonly highlightText?: string
  /** A notice with the same key comes once. */
  readonly key?: string
  /** The line comes even right below one that says the same. */
  readonly mayRepeat?: boolean
  /** The room that it's about; the one on the screen when left out. */
  readonly roomId?: string
}

/** A line that nobody has said. */
const plainLine: Omit<LiveRoomMessageItem, 'id' | 'kind' | 'text' | 'createdAtMillis'> = {
  senderUserId: '',
  senderNickname: '',
  senderAvatar: '',
  senderAvatarFrameUrl: '',
  giftIconAsset: '',
  badgeText: '',
  senderGender: 'unknown',
}

/** The lines that a room's public screen gets between two snapshots. */
export class RoomFeed implements LiveRoomEventFollower {
  /** What was dealt with, be it by an event, by an answer or here. */
  readonly #known = new RecentKeys(160)
  /** Lines of what the user does, until the room tells of it, too. */
  readonly #untold = new Set<string>()

  constructor(
    private readonly room: LiveRoomContext,
    private readonly users?: Pick<UserManager, 'user'>,
    private readonly clock: Pick<Clock, 'now'> = systemClock,
  ) {}

  /** False for an event whose line or answer was here before. */
  takeEvent(eventId: string): boolean {
    return this.#known.add(eventId && `event:${eventId}`)
  }

  onEvent(event: LiveRoomChatroomEvent): void {
    if (event.type === 'sendMessage') {
      this.addEventLine(event, { kind: 'publicChat', text: event.publicMessageContent })
    }
  }

  /** What somebody has said or done, with what the event tells of them. */
  addEventLine(
    event: LiveRoomChatroomEvent,
    line: Pick<LiveRoomMessageItem, 'kind' | 'text'> & Partial<LiveRoomMessageItem>,
  ): void {
    const own = ownSender(this.room.currentRoom, this.room.state.snapshot, this.users?.user)
    const isOwn = event.actorUserId !== '' && event.actorUserId === own.senderUserId
    this.append({
      id: event.eventId || `chatroom_${line.kind}_${nextMicros(this.clock)}`,
      createdAtMillis: event.createdAtMillis || this.room.roomNow(),
      senderUserId: event.actorUserId,
      senderNickname: event.publicMessageSenderNickname,
      senderAvatar: event.publicMessageSenderAvatar,
      senderAvatarFrameUrl: event.publicMessageSenderAvatarFrameUrl,
      senderAvatarFrame: event.publicMessageSenderAvatarFrameSnapshot,
      senderChatBubble:
        event.publicMessageSenderChatBubbleSnapshot ?? (isOwn ? own.senderChatBubble : undefined),
      senderGender: event.publicMessageSenderGender,
      giftIconAsset: '',
      badgeText: '',
      ...line,
    })
  }

  /** The back end has taken the user's message. Its event may have come before the answer. */
  addOwnMessage(answer: LiveRoomMessageSendResp, sentText: string, roomId: string): void {
    const room = this.#roomOf(roomId)
    const text = answer.content.trim() || sentText.trim()
    if (!room || answer.eventId === '' || text === '') return
    const own = ownSender(room, this.room.state.snapshot, this.users?.user)
    const line: LiveRoomMessageItem = {
      id: answer.eventId,
      kind: 'publicChat',
      text,
      createdAtMillis: answer.sentAtMillis >= 1 ? answer.sentAtMillis : this.room.roomNow(),
      senderUserId: answer.senderUserId || own.senderUserId,
      senderNickname: answer.senderNickname || own.senderNickname,
      senderAvatar: answer.senderAvatar || own.senderAvatar,
      senderAvatarFrameUrl: answer.senderAvatarFrameUrl || own.senderAvatarFrameUrl,
      senderAvatarFrame: answer.senderAvatarFrame ?? own.senderAvatarFrame,
      senderChatBubble: answer.senderChatBubble ?? own.senderChatBubble,
      senderGender: answer.senderGender === 'unknown' ? own.senderGender : answer.senderGender,
      giftIconAsset: '',
      badgeText: own.badgeText,
    }
    if (this.takeEvent(line.id)) this.append(line, roomId)
    else this.#merge(room, line)
  }

  /** The ids of the lines with which the user has said just that. */
  ownMessages(words: string): readonly string[] {
    const { currentRoom, state } = this.room
    const { senderUserId: userId } = ownSender(currentRoom, state.snapshot, this.users?.user)
    return currentRoom.messageFeed
      .filter(
        ({ kind, text, senderUserId }) => kind === 'publicChat' && text === words && senderUserId === userId,
      )
      .map(({ id }) => id)
  }

  addNotice({ text, highlightText = '', key = '', mayRepeat, roomId }: RoomNotice): void {
    const words = text.trim()
    if (words === '' || !this.#known.add(key && `chip:${key}`)) return
    const highlight = highlightText.trim()
    const last = this.#roomOf(roomId)?.messageFeed.at(-1)
    const isRepeated =
      last?.kind === 'system' &&
      last.text.trim() === words &&
      (last.highlightText?.trim() ?? '') === highlight
    if ((isRepeated && !mayRepeat) || this.#wasUntold(words, highlight, roomId)) return
    this.append(this.#noticeLine(words, highlight), roomId)
  }

  /**
   * Tells what the user does before the back end has done it. The room's own news of it is no second line. Gives back
   * how to take it back.
   */
  addOwnNotice(text: string, highlightText: string, roomId: string): () => void {
    const line = this.#noticeLine(text, highlightText)
    this.#untold.add(line.id)
    this.append(line, roomId)
    return () => {
      this.#untold.delete(line.id)
      const room = this.#roomOf(roomId)
      if (!room) return
      const others = room.messageFeed.filter(({ id }) => id !== line.id)
      this.room.replaceRoom(copyLiveRoomWithMessageFeed(room, others))
    }
  }

  #noticeLine(text: string, highlightText: string): LiveRoomMessageItem {
    return {
      ...plainLine,
      id: `local_chip_${nextMicros(this.clock)}`,
      kind: 'system',
      text,
      createdAtMillis: this.room.roomNow(),
      highlightText: highlightText || undefined,
    }
  }

  /** The room may know the other one by another name than the user does. */
  #wasUntold(words: string, name: string, roomId?: string): boolean {
    const what = words.replace(name, '')
    const line = this.#roomOf(roomId)?.messageFeed.find(
      ({ id, text, highlightText = '' }) => this.#untold.has(id) && text.replace(highlightText, '') === what,
    )
    return line !== undefined && this.#untold.delete(line.id)
  }

  addAnnouncement(key: string, text: string): void {
    const words = text.trim()
    if (words === '' || !this.#known.add(key && `announcement:${key}`)) return
    const last = this.room.currentRoom.messageFeed.at(-1)
    if (last?.kind === 'announcement' && last.text.trim() === words) return
    const name = key.replace(/[^\w-]+/g, '_') || nextMicros(this.clock)
    this.append({
      ...plainLine,
      id: `local_announcement_update_${name}`,
      kind: 'announcement',
      text: words,
      createdAtMillis: this.room.roomNow(),
    })
  }

  /** On this phone only. */
  clearPublicMessages(): void {
    this.room.replaceRoom(clearLiveRoomPublicMessages(this.room.currentRoom))
  }

  /** A line that is there already isn't added again, nor one of a room that is gone. */
  append(line: LiveRoomMessageItem, roomId?: string): void {
    const room = this.#roomOf(roomId)
    if (!room || line.text.trim() === '' || room.messageFeed.some(({ id }) => id === line.id)) return
    const { snapshot } = this.room.session.state
    const limit = snapshot?.messageFeedLimit ?? 0
    this.room.replaceRoom(appendLiveRoomMessage(room, line, limit >= 1 ? limit : usualFeedLimit))
  }

  /** While one swipes to the next room, the session is still in the other. */
  #roomOf(roomId: string | undefined): LiveRoomViewData | undefined {
    const { currentRoom, session } = this.room
    if (roomId === undefined) return currentRoom
    return [currentRoom, session.state.snapshot?.room].find((room) => room?.summary.roomId === roomId)
  }

  #merge(room: LiveRoomViewData, line: LiveRoomMessageItem): void {
    const isSame = ({ id, kind }: LiveRoomMessageItem) => id === line.id && kind === 'publicChat'
    if (!room.messageFeed.some(isSame)) return
    const feed = room.messageFeed.map((there) => (isSame(there) ? merged(there, line) : there))
    this.room.replaceRoom(copyLiveRoomWithMessageFeed(room, feed))
  }
}

/** What the newer one tells counts, but what only the older one knows stays. */
function merged(there: LiveRoomMessageItem, line: LiveRoomMessageItem): LiveRoomMessageItem {
  const told = Object.entries(line).filter(
    ([, value]) => value !== undefined && value !== 'unknown' && String(value).trim() !== '',
  )
  return { ...there, ...Object.fromEntries(told) }
}
