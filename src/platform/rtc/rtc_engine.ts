import type { CameraFacing } from '../camera/camera'
import { PlatformError } from '../platform_error'

/** Real-time sound and pictures: an engine takes part in one channel at a time. */
export interface RtcEngine {
  initialize(context: { readonly appId: string; readonly channelProfile: RtcChannelProfile }): Promise<void>
  registerEventHandler(handler: RtcEngineEventHandler): void
  setChannelProfile(profile: RtcChannelProfile): Promise<void>
  setClientRole(role: RtcClientRole): Promise<void>
  /** Settles when the request is on its way; `onJoinChannelSuccess` or `onError` tells how it went. */
  joinChannel(request: RtcJoinRequest): Promise<void>
  updateChannelMediaOptions(options: RtcChannelMediaOptions): Promise<void>
  renewToken(token: string): Promise<void>
  leaveChannel(): Promise<void>
  /** Ends everything. Whatever the engine is asked for afterwards turns no device on and joins nothing. */
  release(): Promise<void>

  enableAudio(): Promise<void>
  /**
   * The microphone is on exactly while its sound may go out: joined as a broadcaster that publishes, allowed to,
   * enabled here and not muted. It opens by itself, and a join doesn't wait for it.
   */
  enableLocalAudio(enabled: boolean): Promise<void>
  muteLocalAudioStream(muted: boolean): Promise<void>
  /** Settles when the microphone is on or isn't wanted; fails when it can't be opened. */
  microphoneReady(): Promise<void>
  setEnableSpeakerphone(enabled: boolean): Promise<void>
  enableAudioVolumeIndication(options: RtcVolumeIndication): Promise<void>

  /** Before joining: this engine takes part with pictures too. */
  enableVideo(): Promise<void>
  startPreview(): Promise<void>
  stopPreview(): Promise<void>
  /** The front camera to begin with. One that is on gives way at once; the others see its last picture meanwhile. */
  setCamera(facing: CameraFacing): Promise<void>
  muteLocalVideoStream(muted: boolean): Promise<void>
  /**
   * Shows a user's picture in the element, 0 being the local user, as soon as there is one and until released. Users
   * see themselves as in a mirror.
   */
  showVideo(uid: number, element: HTMLVideoElement): () => void
}

export type RtcChannelProfile = 'channelProfileLiveBroadcasting' | 'channelProfileCommunication'
export type RtcClientRole = 'clientRoleBroadcaster' | 'clientRoleAudience'

export interface RtcChannelMediaOptions {
  readonly publishCameraTrack: boolean
  readonly publishMicrophoneTrack: boolean
  readonly autoSubscribeAudio: boolean
  readonly autoSubscribeVideo: boolean
  readonly clientRoleType: RtcClientRole
  readonly channelProfile: RtcChannelProfile
}

export interface RtcJoinRequest {
  readonly token: string
  readonly channelId: string
  readonly uid: number
  readonly options: RtcChannelMediaOptions
}

export interface RtcVolumeIndication {
  readonly intervalMs: number
  /** How slowly a volume falls: the tenths of it that remain in the next report. */
  readonly smooth: number
  /** Also tells whether the local user is talking. */
  readonly reportVad: boolean
}

export interface RtcConnection {
  readonly channelId: string
  readonly localUid: number
}

export interface RtcSpeaker {
  /** 0 is the local user. */
  readonly uid: number
  /** From 0 to 255; the total volume when left out. */
  readonly volume?: number
  readonly isTalking: boolean
}

/** From best to worst, in the order of their values. */
export const RtcQuality = {
  qualityUnknown: 0,
  qualityExcellent: 1,
  qualityGood: 2,
  qualityPoor: 3,
  qualityBad: 4,
  qualityVbad: 5,
  qualityDown: 6,
} as const
export type RtcQuality = (typeof RtcQuality)[keyof typeof RtcQuality]

export type RtcOfflineReason = 'userOfflineQuit' | 'userOfflineDropped' | 'userOfflineBecomeAudience'

/** What the engine tells. A remote user is one who may speak; listeners come and go unannounced. */
export interface RtcEngineEventHandler {
  onJoinChannelSuccess?(connection: RtcConnection, elapsedMs: number): void
  /** The engine has left, because it was told to or because the service ended its stay. */
  onLeaveChannel?(connection: RtcConnection): void
  /** The engine goes on trying what it can, until it's told to leave. */
  onError?(error: RtcError): void
  /** A device that is wanted can't be opened. It stays off until it's asked for anew. Who waits for it hears so too. */
  onDeviceFailed?(connection: RtcConnection, error: RtcError): void
  onAudioVolumeIndication?(
    connection: RtcConnection,
    speakers: readonly RtcSpeaker[],
    speakerNumber: number,
    totalVolume: number,
  ): void
  /** Every two seconds; the remote uid 0 stands for the local user's own line. */
  onNetworkQuality?(
    connection: RtcConnection,
    remoteUid: number,
    txQuality: RtcQuality,
    rxQuality: RtcQuality,
  ): void
  onUserJoined?(connection: RtcConnection, remoteUid: number, elapsedMs: number): void
  onUserOffline?(connection: RtcConnection, remoteUid: number, reason: RtcOfflineReason): void
  onUserMuteAudio?(connection: RtcConnection, remoteUid: number, muted: boolean): void
  onUserMuteVideo?(connection: RtcConnection, remoteUid: number, muted: boolean): void
  onTokenPrivilegeWillExpire?(connection: RtcConnection, token: string): void
  /** The token has run out: the engine is cut off until it gets a new one. */
  onRequestToken?(connection: RtcConnection): void
}

export const RtcErrorCode = {
  tokenRefused: 1,
  microphoneUnavailable: 2,
  cameraUnavailable: 3,
  outputUnavailable: 4,
  /** Nothing has been heard from the service for a while. */
  serviceUnreachable: 5,
  released: 6,
  /** The service doesn't take what is to go out. */
  notPublished: 7,
  unsupported: 8,
} as const

/** Few browsers can't, such as GNOME's, or Safari in its lockdown mode. */
export const canCarrySound = (): boolean => 'RTCPeerConnection' in globalThis

export class RtcError extends PlatformError<keyof typeof RtcErrorCode> {
  get code(): number {
    return RtcErrorCode[this.kind]
  }
}
