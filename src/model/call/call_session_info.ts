import type { CallMediaMode } from './call_mini_overlay_data'

export type CallSessionPhase = 'outgoing' | 'incoming' | 'connecting' | 'connected' | 'disconnecting'

export interface CallUserProfile {
  readonly userId: string
  /** The user's number in the RTC channel. */
  readonly agoraUid: number
}

/** What joins two people into one call. */
export interface CallSessionInfo {
  readonly callId: string
  readonly mediaMode: CallMediaMode
  /** The local user placed the call. */
  readonly isCaller: boolean
  readonly channelId: string
  readonly agoraAppId: string
  /** Empty until the back end has given one. */
  readonly token: string
  readonly local: CallUserProfile
  readonly peer: CallUserProfile
}
