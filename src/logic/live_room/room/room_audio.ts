import { Lifetime } from '../../../lib_base/controller/lifetime'
import { readText } from '../../../lib_base/util/record_reader'
import { AppToast } from '../../../lib_base/widgets/basic/app_toast'
import { UserSnapshots } from '../../../manager/user/user_snapshots'
import { seatsOf } from '../../../model/live_room/room/live_room_seats'
import type { LiveRoomRtcRecoveryState } from '../../../model/live_room/session/live_room_session_state'
import type { Preferences } from '../../../platform/preferences/preferences'
import type { LiveRoomAudio, LiveRoomNotice } from '../live_room'
import type { LiveRoomContext, LiveRoomStateFollower } from '../live_room_context'
import { LiveRoomRtcSpeakingController } from '../live_room_rtc_speaking_controller'

const recoveryTexts: Partial<Record<LiveRoomRtcRecoveryState, string>> = {
  scheduled: '网络波动，正在准备重新连接语音',
  recovering: '正在重新连接语音，不影响房间浏览',
}

/** What the user hears and is heard by: their switches, who speaks, and how the connection does. */
export class RoomAudio extends Lifetime implements LiveRoomAudio, LiveRoomStateFollower {
  readonly #speaking = new LiveRoomRtcSpeakingController()
  /** In which session of a room each user's microphone is off, for when the app starts anew meanwhile. */
  readonly #silent: UserSnapshots
  #silentIn: string | undefined
  /** The room that the user is known to be in. */
  #roomId: string | undefined

  constructor(
    private readonly room: LiveRoomContext,
    preferences?: Preferences,
  ) {
    super()
    this.#silent = new UserSnapshots('语音房闭麦', 'live_room_microphone_off_v1', preferences)
    this.effect(() => this.#remember())
  }

  /** By RTC user id. */
  hear(speaking: ReadonlySet<string>): void {
    this.#speaking.update(speaking)
  }

  readonly isSpeaking = (rtcUserId: string): boolean => this.#speaking.isSpeaking(rtcUserId)

  get isSelfMicrophoneMuted(): boolean {
    return this.room.session.audio.isSelfMicrophoneMuted
  }

  get isSpeakerEnabled(): boolean {
    return this.room.session.audio.isSpeakerEnabled
  }

  get #isSeated(): boolean {
    return this.room.state.snapshot?.selfSeatIndex !== undefined
  }

  get #isSeatMuted(): boolean {
    const snapshot = this.room.state.snapshot
    const own = seatsOf(snapshot?.room).find(({ seatIndex }) => seatIndex === snapshot?.selfSeatIndex)
    return own?.status === 'muted'
  }

  /** The user's own choice stands until they leave the seat, or the room mutes it. */
  afterRoom(): void {
    const { session, state } = this.room
    const { snapshot } = state
    const hasJustCome = snapshot?.roomId !== this.#roomId
    this.#roomId = snapshot?.roomId
    if (!snapshot || !this.#isSeated) session.audio.syncLocalSelfMicrophoneMuted(false, 'self_off_mic')
    else if (this.#isSeatMuted) session.audio.syncLocalSelfMicrophoneMuted(true, 'seat_muted')
    else if (hasJustCome) {
      const { sessionId } = this.#silent.load(snapshot.selfUserId)
      const wasOff = snapshot.sessionId !== '' && readText(sessionId) === snapshot.sessionId
      session.audio.syncLocalSelfMicrophoneMuted(wasOff, 'room_changed')
    }
  }

  #remember(): void {
    const { phase, snapshot } = this.room.session.state
    // Who leaves has no microphone; the seat may still be theirs when they come back.
    if (phase !== 'active' || !snapshot) return
    const { selfUserId, sessionId, selfSeatIndex } = snapshot
    const silentIn = selfSeatIndex !== undefined && this.isSelfMicrophoneMuted ? sessionId : ''
    if (silentIn === this.#silentIn) return
    this.#silentIn = silentIn
    if (silentIn === '') this.#silent.remove(selfUserId)
    else this.#silent.save(selfUserId, { sessionId })
  }

  async toggleSelfMicrophone(): Promise<void> {
    if (!this.#isSeated) return AppToast.show('上麦后才可调节麦克风')
    if (this.isSelfMicrophoneMuted && this.#isSeatMuted) {
      return AppToast.show('管理员已将你闭麦，请等待管理员解除')
    }
    const { audio } = this.room.session
    if (!(await audio.setSelfMicrophoneMuted(!this.isSelfMicrophoneMuted))) this.#tell('切换麦克风状态失败')
  }

  async toggleSpeakerEnabled(): Promise<void> {
    if (!this.#isSeated) return AppToast.show('上麦后才可调节扩音状态')
    const { audio } = this.room.session
    if (!(await audio.setSpeakerEnabled(!this.isSpeakerEnabled))) this.#tell('切换外放状态失败')
  }

  #tell(fallback: string): void {
    const { room } = this
    if (room.isActive) AppToast.show(room.session.state.lastErrorMessage.trim() || fallback)
  }

  get recoveryNotice(): LiveRoomNotice | undefined {
    const { snapshot, rtcRecoveryState, lastErrorMessage, rtcFailure } = this.room.session.state
    if (!snapshot) return undefined
    if (rtcRecoveryState === 'failed') {
      return { title: '语音连接异常', text: rtcFailure || lastErrorMessage.trim() || '语音恢复失败，请重试' }
    }
    const text = recoveryTexts[rtcRecoveryState]
    return text === undefined ? undefined : { title: '语音连接恢复中', text }
  }

  get networkNotice(): LiveRoomNotice | undefined {
    const { snapshot, rtcRecoveryState, rtcPhase, rtcNetworkQuality, rtcPackageLostRate } =
      this.room.session.state
    if (!snapshot || rtcRecoveryState !== 'idle' || rtcPhase !== 'joined') return undefined
    const loss = rtcPackageLostRate > 0 ? `丢包 ${Math.round(rtcPackageLostRate * 100)}%` : ''
    if (rtcNetworkQuality === 'weak') {
      return { title: '语音网络波动', text: `${loss || '网络有波动'}，语音会自动保持连接` }
    }
    if (rtcNetworkQuality === 'poor') {
      return { title: '语音网络较差', text: `${loss || '当前网络较差'}，可能出现语音断续` }
    }
    return undefined
  }

  get canRetryRtcRecovery(): boolean {
    return this.room.session.state.rtcRecoveryState === 'failed'
  }

  async retryRtcRecovery(): Promise<void> {
    await this.room.session.audio.retryRtcRecovery()
  }

  async recoverRtcAfterAppResumed(): Promise<void> {
    if (!this.room.isActive) return
    await this.room.session.audio.recoverRtcAfterAppResumed()
  }
}
