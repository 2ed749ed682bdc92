/*
 * Gives voice-room code an abstract door to its chatroom, and implements it by forwarding to an IM
 * service. Joining and leaving share a helper that logs start, success and failure, while reading
 * the entries logs failures only. A failure is thrown on after it has been logged, so the caller
 * still has to deal with it. Entry changes come through unfiltered, so a listener must pick out
 * its own chatroom.
 */
import { errorDetails } from '../../lib_base/log/error_details'
import { logger } from '../../lib_base/log/x_log'
import type { EventStream } from '../../lib_base/util/event_stream'
import type { ImChatRoomEntryChange } from '../../model/im/im_session'
import type { LiveRoomChatroomEntries } from '../../model/live_room/events/live_room_chatroom_entries'

/** The voice room's door to its chatroom. Registered only while the app has an IM service. */
export abstract class LiveRoomChatroomGateway {
  abstract join(chatroomId: string): Promise<void>
  abstract leave(chatroomId: string): Promise<void>
  abstract getAllEntries(chatroomId: string): Promise<LiveRoomChatroomEntries>
  /** Changes in all chatrooms that the user is in. */
  abstract readonly entryChanges: EventStream<ImChatRoomEntryChange>
}

/**
 * The only part of the IM service that is needed here: any object of this shape will do, a small
 * fake included.
 */
interface ImChatrooms {
  readonly chatRoomEntryChanges: EventStream<ImChatRoomEntryChange>
  joinChatRoom(roomId: string): Promise<void>
  leaveChatRoom(roomId: string): Promise<void>
  getChatRoomAllEntries(roomId: string): Promise<LiveRoomChatroomEntries>
}

export class RongcloudImLiveRoomChatroomGateway extends LiveRoomChatroomGateway {
  constructor(private readonly im: ImChatrooms) {
    super()
  }

  get entryChanges(): EventStream<ImChatRoomEntryChange> {
    return this.im.chatRoomEntryChanges
  }

  join(chatroomId: string): Promise<void> {
    return logged('加入', chatroomId, () => this.im.joinChatRoom(chatroomId))
  }

  leave(chatroomId: string): Promise<void> {
    return logged('退出', chatroomId, () => this.im.leaveChatRoom(chatroomId))
  }

  async getAllEntries(chatroomId: string): Promise<LiveRoomChatroomEntries> {
    try {
      // The await matters: if the promise were returned as it is, a rejection would bypass the
      // catch and its warning.
      return await this.im.getChatRoomAllEntries(chatroomId)
    } catch (error) {
      // Only a warning: it also fails when the user leaves the room meanwhile.
      logger.warning(`语音厅聊天室属性读取失败: roomId=${chatroomId} ${errorDetails(error)}`)
      throw error
    }
  }
}

/**
 * Takes a function instead of a promise, so that the start is logged before the work begins and an
 * error thrown straight away is caught as well.
 */
async function logged(what: string, chatroomId: string, run: () => Promise<void>): Promise<void> {
  logger.info(`语音厅聊天室${what}开始: roomId=${chatroomId}`)
  try {
    await run()
    logger.info(`语音厅聊天室${what}成功: roomId=${chatroomId}`)
  } catch (error) {
    logger.error(`语音厅聊天室${what}失败: roomId=${chatroomId}`, { error })
    throw error
  }
}
