/*
 * Filters the stream of received chat messages down to room events. Each message goes through
 * parseLiveRoomChatroomEventMessage, which refuses other conversations, finds the event in the
 * message and then completes it with the message's own target and time. What yields no event is
 * dropped silently.
 */
import { EventStream } from '../../../lib_base/util/event_stream'
import { asMap, readInt, readText } from '../../../lib_base/util/record_reader'
import type { ImMessage } from '../../../platform/im/im_message'
import { messageIdentifierForMessage } from '../../im/im_custom_messages'
import { ImMessageIdentifier } from '../../im/im_identifiers'
import type { ImReceivedMessage } from '../../im/im_session'
import { LiveRoomChatroomEvent } from './live_room_chatroom_event'

/**
 * The events that arrive in the chatrooms of voice rooms. The messages are listened to only while somebody
 * listens here.
 */
export const liveRoomChatroomEventStreamFromImMessages = (
  messages: EventStream<ImReceivedMessage>,
): EventStream<LiveRoomChatroomEvent> => new LiveRoomEventStream(messages)

/**
 * Holds no listeners of its own: every listen subscribes to the messages separately, so with two
 * listeners each message is parsed twice.
 */
class LiveRoomEventStream extends EventStream<LiveRoomChatroomEvent> {
  constructor(private readonly messages: EventStream<ImReceivedMessage>) {
    super()
  }

  /**
   * Hands back the function that ends the subscription to the messages; calling it is all the
   * cleaning up there is.
   */
  override listen(listener: (event: LiveRoomChatroomEvent) => void): () => void {
    return this.messages.listen(({ message }) => {
      const event = parseLiveRoomChatroomEventMessage(message)
      if (event) listener(event)
    })
  }
}

/** Only chatrooms tell of rooms: there nobody but the back end writes. */
export function parseLiveRoomChatroomEventMessage(message: ImMessage): LiveRoomChatroomEvent | undefined {
  if (message.conversationType !== 'chatroom') return undefined
  const event = readContent(message)
  // The message's target wins over the chatroom that the event names, which is only the fallback.
  // For the time it is the reverse: the event's own counts, and sentTime steps in when that is
  // below 1.
  return event?.copyWith({
    chatroomId: readText(message.targetId, event.chatroomId),
    createdAtMillis: event.createdAtMillis >= 1 ? event.createdAtMillis : readInt(message.sentTime),
  })
}

function readContent(message: ImMessage): LiveRoomChatroomEvent | undefined {
  // A text message carries no identifier to check, so its whole text is tried as an event.
  if (message.messageType === 'text') return LiveRoomChatroomEvent.tryParse(message.text)
  if (messageIdentifierForMessage(message) !== ImMessageIdentifier.liveRoomEvent) return undefined
  // The event may lie in any of these places. They are tried in this order, and the first that
  // passes tryParse ends the search.
  const { fields, rawData, content, data, payload } = asMap(message)
  for (const place of [fields, rawData, content, data, payload]) {
    const event = LiveRoomChatroomEvent.tryParse(place)
    if (event) return event
  }
  return undefined
}
