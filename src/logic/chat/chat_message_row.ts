import {
  callMessageContentForMessage,
  giftMessageContentForMessage,
  sysNotifyMessageContentForMessage,
} from '../../model/im/im_custom_messages'
import {
  isOutgoingMessage,
  localPathForMessage,
  mediaUrlForMessage,
  messageSendStateForMessage,
  messageStableId,
  messageTypeForMessage,
  previewTextForMessage,
  thumbnailBase64ForMessage,
} from '../../model/im/im_message_util'
import { ImChatMessageVm, type ImMessageReadState } from '../../model/im/im_view_models'
import type { ImMessage } from '../../platform/im/im_message'

type Row = ImChatMessageVm
type Rows = readonly Row[]

/** A message as the chat shows it. */
export const chatMessageRow = (message: ImMessage, currentUserId: string): Row =>
  new ImChatMessageVm({
    stableKey: messageStableId(message),
    message,
    isOutgoing: isOutgoingMessage(message, currentUserId),
    previewText: previewTextForMessage(message),
    sentAt: message.sentTime ?? message.receivedTime ?? 0,
    sendState: messageSendStateForMessage(message),
    messageType: messageTypeForMessage(message),
    readState: readStateOf(message),
    mediaUrl: mediaUrlForMessage(message),
    localPath: localPathForMessage(message),
    thumbnailBase64: thumbnailBase64ForMessage(message),
    ...sizeOf(message),
    voiceDurationSeconds: message.messageType === 'voice' ? message.duration : undefined,
    callContent: callMessageContentForMessage(message),
    giftContent: giftMessageContentForMessage(message),
    sysNotifyContent: sysNotifyMessageContentForMessage(message),
  })

function readStateOf({ direction, sentStatus }: ImMessage): ImMessageReadState {
  if (direction !== 'send') return 'none'
  if (sentStatus === 'read') return 'read'
  return sentStatus === 'sent' || sentStatus === 'received' ? 'sent' : 'none'
}

function sizeOf(message: ImMessage): Pick<Row, 'mediaWidth' | 'mediaHeight'> {
  if (message.messageType === 'image')
    return { mediaWidth: message.thumbnailWidth, mediaHeight: message.thumbnailHeight }
  return message.messageType === 'gif' ? { mediaWidth: message.width, mediaHeight: message.height } : {}
}

/** What two forms of one message may have in common: the echo on this device, its stored copy, the service's. */
const identities: readonly ((row: Row) => string | number | undefined)[] = [
  (row) => row.stableKey,
  (row) => row.giftContent?.giftRecordId.trim(),
  (row) => row.giftContent?.clientRequestId.trim(),
  (row) => row.message?.messageUId?.trim(),
  (row) => row.message?.messageId,
]

export function findSameMessage(rows: Rows, row: Row): Row | undefined {
  for (const identityOf of identities) {
    const identity = identityOf(row)
    if (identity === undefined || identity === '') continue
    const same = rows.find((other) => identityOf(other) === identity)
    if (same) return same
  }
  return undefined
}

/**
 * The rows with others among them, by time. One that stands for a known message takes its place and keeps its key,
 * unless the known row is to stay.
 */
export function mergeRows(rows: Rows, others: Rows, stays: (known: Row) => boolean = () => false): Rows {
  const merged = [...rows]
  for (const row of others) {
    const known = findSameMessage(merged, row)
    if (!known) merged.push(row)
    else if (!stays(known)) merged[merged.indexOf(known)] = row.copyWith({ stableKey: known.stableKey })
  }
  return merged.sort((a, b) => a.sentAt - b.sentAt || (a.stableKey < b.stableKey ? -1 : 1))
}
