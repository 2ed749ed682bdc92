import type * as Rongcloud from '@rongcloud/imlib-next'
import type { ErrorCode } from '@rongcloud/imlib-next'
import { Turns } from '../../../lib_base/util/turns'
import type { Clock } from '../../clock/clock'

/** What the app uses of RongCloud's own kit. */
export type RongcloudKit = Pick<
  typeof Rongcloud,
  | 'ChatroomEntryType'
  | 'ConversationType'
  | 'Events'
  | 'FileType'
  | 'MessageDirection'
  | 'NotificationLevel'
  | 'addEventListener'
  | 'clearMessagesUnreadStatus'
  | 'connect'
  | 'destroy'
  | 'disconnect'
  | 'getAllChatRoomEntries'
  | 'getConversationListByTimestamp'
  | 'getRemoteHistoryMessages'
  | 'getServerTime'
  | 'init'
  | 'joinExistChatRoom'
  | 'quitChatRoom'
  | 'registerMessageType'
  | 'removeConversation'
  | 'sendMessage'
  | 'sendSyncReadStatusMessage'
  | 'setConversationNotificationLevel'
  | 'setConversationToTop'
  | 'upload'
>

export interface KitAnswer<T> {
  readonly code: number
  readonly data?: T
}

const unanswered: readonly [
  ErrorCode.TIMEOUT,
  ErrorCode.SEND_FREQUENCY_TOO_FAST,
  ErrorCode.RC_NET_CHANNEL_INVALID,
  ErrorCode.RC_NET_UNAVAILABLE,
  ErrorCode.RC_SOCKET_DISCONNECTED,
] = [-1, 20604, 30001, 30002, 30011]

/** The line broke, no answer came, or the service, which takes five a second, wants the request later. */
export const isUnanswered = (code: number): boolean => unanswered.some((each) => each === code)

/** Something that the kit tells once, but for a service that has none of it: then the wait ends by itself. */
export class KitNews {
  note = () => {}
  readonly #isNoted = new Promise<void>((done) => {
    this.note = done
  })

  constructor(
    private readonly clock: Clock,
    private readonly limitMs: number,
  ) {}

  async wait(): Promise<void> {
    const cancelLimit = this.clock.after(this.limitMs, this.note)
    await this.#isNoted
    cancelLimit()
  }
}

const turns = new Turns()

/** A page has one kit. Who wants it next gets it once the one before has let go of it. */
export const borrowKit = (load: () => Promise<RongcloudKit>): Promise<RongcloudKit> => turns.run(load)

export function returnKit(borrowed: Promise<RongcloudKit>): Promise<void> {
  const end = async () => {
    const kit = await borrowed
    await disconnect(kit)
    await kit.destroy()
  }
  // A kit that couldn't be loaded needs no end.
  return turns.run(end).catch(() => {})
}

/**
 * Tells the kit twice. Told once while it connects, it takes itself for connected afterwards, notices later
 * that it isn't, and would bring a user back who has signed out.
 */
export async function disconnect(kit: RongcloudKit): Promise<void> {
  await kit.disconnect()
  await kit.disconnect()
}
