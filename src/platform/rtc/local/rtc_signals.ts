/** What engines and the RTC service say to each other: JSON texts over one WebSocket. */

/** What a member does in its channel. */
export interface RtcPresence {
  /** It takes part as a broadcaster. */
  readonly speaks: boolean
  /** Its sound goes out just now. */
  readonly audio: boolean
  readonly video: boolean
}

/** A member as another one is to treat it: what isn't true here isn't played, whatever arrives from it. */
export interface RtcMember extends RtcPresence {
  readonly uid: number
  /** One stay in the channel. A member that comes back with a new one needs a new line. */
  readonly visit: string
}

export type ToRtcService =
  | {
      readonly type: 'join'
      readonly token: string
      readonly channelId: string
      readonly uid: number
      readonly visit: string
      readonly presence: RtcPresence
    }
  | { readonly type: 'renew'; readonly token: string }
  | { readonly type: 'presence'; readonly presence: RtcPresence }
  | { readonly type: 'signal'; readonly to: number; readonly signal: unknown }
  | { readonly type: 'ping' }

export type FromRtcService =
  | {
      /** Sent after the join and after every change: everyone that this member is to have a line to. */
      readonly type: 'channel'
      readonly mayPublish: boolean
      readonly members: readonly RtcMember[]
      /** Who has just gone, and whether on purpose. */
      readonly left?: { readonly uid: number; readonly dropped: boolean }
    }
  | { readonly type: 'signal'; readonly from: number; readonly signal: unknown }
  | { readonly type: 'tokenWillExpire' }
  | { readonly type: 'pong' }

/** Why a socket closes. After any other end than these the engine comes back. */
export const RtcClose = {
  /** The engine ends its stay. */
  left: 1000,
  /** The engine gives up this socket for a new one. */
  replaced: 4000,
  /** The token doesn't admit, or no longer. */
  tokenRefused: 4001,
  /** The back end removed the member, or it joined again elsewhere. */
  removed: 4003,
} as const
