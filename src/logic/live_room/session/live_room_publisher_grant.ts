import { errorDetails } from '../../../lib_base/log/error_details'
import { logger } from '../../../lib_base/log/x_log'
import { Turns } from '../../../lib_base/util/turns'
import type { LiveRoomRtcTokenPayload } from '../../../model/live_room/session/live_room_replies'
import type { LiveRoomSessionSnapshot } from '../../../model/live_room/session/live_room_session_snapshot'
import type { LiveRoomApiGateway } from '../../../service/live_room/live_room_api_gateway'
import type { LiveRoomRtcGateway } from '../../../service/live_room/live_room_rtc_gateway'
import type { LiveRoomSessionCore } from './live_room_session_core'
import { rtcChannelOf } from './rtc_join_options_of'

/** From taking a seat to losing it. */
interface Holding {
  isGranted: boolean
  /** The back end has to be asked, perhaps once more. */
  isDue: boolean
  request?: Promise<void>
}

/** The right to be heard. It comes with a seat, in a token, and ends with it. */
export class LiveRoomPublisherGrant {
  #holding: Holding | undefined
  #offer: LiveRoomRtcTokenPayload | undefined
  readonly #turns = new Turns()

  constructor(
    private readonly core: LiveRoomSessionCore,
    private readonly rtc: LiveRoomRtcGateway,
    private readonly api: LiveRoomApiGateway | undefined,
  ) {}

  get isGranted(): boolean {
    return this.#holding?.isGranted === true
  }

  get isDue(): boolean {
    return this.#holding?.isDue === true
  }

  follow(snapshot: LiveRoomSessionSnapshot | undefined): void {
    if (snapshot?.selfSeatIndex !== undefined) {
      this.#holding ??= { isGranted: false, isDue: true }
      return
    }
    this.#holding = undefined
    this.#offer = undefined
  }

  /** The token that the user will enter the channel with says already whether they may be heard. */
  enter(snapshot: LiveRoomSessionSnapshot | undefined, isTokenFresh: boolean): void {
    const hasSeat = snapshot?.selfSeatIndex !== undefined
    this.#holding = hasSeat ? { isGranted: isTokenFresh, isDue: !isTokenFresh } : undefined
  }

  /** A reply has brought the token with the seat. */
  offer(token: LiveRoomRtcTokenPayload): void {
    this.#offer = token
  }

  /** What the user was given before may have ended since. */
  demand(): void {
    if (this.#holding) this.#holding.isDue = true
  }

  /** Done when the user may be heard, or has no seat. */
  obtain(): Promise<void> {
    const holding = this.#holding
    if (!holding) return Promise.resolve()
    holding.request ??= this.#request(holding).finally(() => {
      holding.request = undefined
    })
    return holding.request
  }

  async #request(holding: Holding): Promise<void> {
    const offer = this.#offer
    this.#offer = undefined
    await this.#renew(holding, offer)
  }

  /** The token runs out. */
  async renewToken(): Promise<void> {
    try {
      await this.#renew()
    } catch (error) {
      logger.warning(`语音厅 RTC token 刷新失败，将等待 SDK 后续回调或弱网恢复: ${errorDetails(error)}`)
    }
  }

  /** One after another, so that the newest token is the one that stays. */
  #renew(holding?: Holding, offer?: LiveRoomRtcTokenPayload): Promise<void> {
    const { core, api, rtc } = this
    return this.#turns.run(async () => {
      const { stay } = core
      const token = offer ?? (await api?.fetchRtcToken(core.state.roomId))
      if (!token) throw new Error('语音房 RTC 发布权限缺失')
      if (!stay.isCurrent) return
      check(token, core.snapshot!)
      if (holding && !token.publishAudioAllowed) throw new Error('语音房 RTC 发布权限未就绪')
      await rtc.renewToken(token.agoraRtcToken)
      if (!stay.isCurrent || (holding && holding !== this.#holding)) return
      if (holding) Object.assign(holding, { isGranted: true, isDue: false })
      core.bind(withRtcToken(core.snapshot!, token))
      logger.info(`语音厅 RTC 发布授权已续签: roomId=${token.roomId}`)
    })
  }
}

function check(token: LiveRoomRtcTokenPayload, snapshot: LiveRoomSessionSnapshot): void {
  if (token.agoraRtcToken === '') throw new Error('语音房 RTC 发布权限未就绪')
  // A reply that names no channel is read as naming the room.
  const isElsewhere = ![rtcChannelOf(snapshot), token.roomId].includes(token.agoraChannelId)
  if (token.roomId !== snapshot.roomId || isElsewhere) throw new Error('语音房 RTC 发布授权与当前会话不匹配')
  if (differ(token.rtcUserId, snapshot.rtcUserId)) throw new Error('语音房 RTC 发布授权用户不匹配')
  if (differ(token.agoraUid, snapshot.agoraUid)) throw new Error('语音房 RTC 发布授权 UID 不匹配')
}

/** What isn't told can't differ. */
const differ = <T extends string | number>(one: T, other: T) => !!one && !!other && one !== other

/** The snapshot with a newer token for the channel that the user is in. */
const withRtcToken = (
  snapshot: LiveRoomSessionSnapshot,
  token: LiveRoomRtcTokenPayload,
): LiveRoomSessionSnapshot =>
  snapshot.copyWith({
    rtcProvider: token.rtcProvider,
    agoraAppId: token.agoraAppId || undefined,
    agoraUid: token.agoraUid || undefined,
    rtcUserId: token.rtcUserId || undefined,
    agoraRtcToken: token.agoraRtcToken,
    agoraTokenExpiresAtMillis: token.agoraTokenExpiresAtMillis,
  })
