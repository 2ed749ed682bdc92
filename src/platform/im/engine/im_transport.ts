import type { ImConversation, ImConversationId } from '../im_conversation'
import type { ImMessage } from '../im_message'
import type { ImEntriesOperation, ImPersistence } from '../im_sdk'

/** The code of a request that got no answer. */
export const noAnswer = 30002

/** The codes with which a service ends a user's connection, or doesn't let it begin. */
export const ImRefusal = { tokenIncorrect: 31004, userBlocked: 31009, kicked: 31010 } as const

const slowestBytesPerMs = 25

/** An upload needs a limit: a line that has died says nothing, and the user can't write until it ends. */
export const uploadLimitMs = ({ size }: Blob): number => 20_000 + size / slowestBytesPerMs

export type ImEntries = Readonly<Record<string, unknown>>

/** A message as the service gives it. The sender gets back the key under which it was sent. */
export type ImServedMessage = ImMessage & { readonly key?: string }

/** How far the store has followed the service. */
export interface ImSyncState {
  /** Names the store to the service. */
  readonly store: string
  /** The number of the last delivery that is stored. */
  readonly seq: number
  /** Everything that was sent since then is on this device. */
  readonly completeFrom: number
}

/** A message that the service delivers. Only numbered ones can be delivered again. */
export interface ImDelivery {
  readonly seq?: number
  readonly offline?: boolean
  readonly message: ImServedMessage
}

/** What the user did with a conversation and the service has yet to hear. */
export interface ImMark extends ImConversationId {
  readonly marks: {
    readonly readTime?: number
    readonly removedTime?: number
    readonly top?: boolean
    readonly muted?: boolean
  }
}

/** A message on its way out. */
export interface ImParcel {
  /** Stays when the message is sent again, so that it arrives once. */
  readonly key: string
  readonly message: ImMessage
  /** The part of the message that travels. */
  readonly content: Readonly<Record<string, unknown>>
  /** The service keeps the message. Others count only for the moment. */
  readonly isKept: boolean
  /** It was sent before, and may have arrived. */
  readonly isAgain: boolean
}

export interface ImSent {
  readonly code: number
  readonly messageUId?: string
  readonly sentTime?: number
}

export interface ImHistoryPage {
  /** The newest first. */
  readonly messages: readonly ImServedMessage[]
  /** There are no earlier ones. */
  readonly isLast: boolean
}

/** What the service tells a device that may have missed something. Its store starts over with it, or goes on. */
export interface ImNewStart {
  readonly sync: ImSyncState
  /** The conversations without the messages that are still to be delivered. */
  readonly conversations: readonly ImConversation[]
  /** The store keeps what it has, though another device may have taken what came meanwhile. */
  readonly goesOn?: boolean
}

/** How a device introduces itself on a new connection, while all requests wait. */
export interface ImGreeting {
  connect(): Promise<{ readonly code: number; readonly userId?: string }>
  mark(mark: ImMark): Promise<boolean>
  /** Undefined when the deliveries go on where the store stands. */
  sync(state: ImSyncState): Promise<ImNewStart | undefined>
}

export interface ImTransportOwner {
  /** Introduces this device to the service. False gives up. */
  greet(greeting: ImGreeting): Promise<boolean>
  /** Requests pass. The service may have kept the user's chatrooms, and tell by itself what changed there. */
  onOpen(keptRooms: boolean): void
  /** The connection is gone, and the transport tries to get another one. */
  onLost(): void
  /** Another window of this device has taken over. The transport rests until something is asked of it. */
  onReplaced(): void
  /** The service has ended the connection, with one of its codes. The transport rests. */
  onRefused(code: number): void
  onDeliveries(deliveries: readonly ImDelivery[]): void
  onEntries(operation: ImEntriesOperation, roomId: string, entries: ImEntries): void
  /** The service has put the user out of chatrooms. */
  onRoomsLost(): void
}

/**
 * One user's way to a messaging service: all that the engine knows of it. It comes back by itself when it breaks. A
 * request stays open until its answer comes, unless it has a limit; what is sent arrives once and in order.
 */
export interface ImTransport {
  readonly isOpen: boolean
  /** The transport has ended for good. */
  readonly isStopped: boolean
  /** Makes sure now that the connection is alive, or tries at once to get one. */
  check(): Promise<void>
  /** Settles when no connection can come up any more. */
  stop(): Promise<void>
  /** Another window of this device is about to speak. Settles when this one can't come between any more. */
  makeWay(): Promise<void>

  /** Settles as soon as the service can be reached; false when it never will be. */
  reach(): Promise<boolean>
  send(parcel: ImParcel, limitMs?: number): Promise<ImSent>
  /** The address of a message's file. Undefined when the service doesn't take it; throws when it can't be reached. */
  upload(file: Blob): Promise<string | undefined>
  /** These are stored here; they needn't be delivered again. */
  acknowledge(seq: number): void
  /** Undefined without an answer. */
  history(
    id: ImConversationId,
    before: number,
    count: number,
    limitMs: number,
  ): Promise<ImHistoryPage | undefined>
  /** Whether the service has heard it: over the present connection or not at all. */
  mark(mark: ImMark): Promise<boolean>

  join(roomId: string, limitMs: number): Promise<number>
  leave(roomId: string, limitMs: number): Promise<number>
  entries(roomId: string, limitMs: number): Promise<{ readonly code: number; readonly entries?: ImEntries }>
}

/** The app's own kinds of messages go along: a service may want to know which of them it is to keep. */
export type OpenImTransport = (
  token: string,
  owner: ImTransportOwner,
  kinds: ReadonlyMap<string, ImPersistence>,
) => ImTransport
