import { Lifetime } from '../../../lib_base/controller/lifetime'
import { errorDetails } from '../../../lib_base/log/error_details'
import { logger } from '../../../lib_base/log/x_log'
import { resolveErrorMessage } from '../../../lib_base/net/exception_handle'
import type { LiveRoomRtcJoinOptions } from '../../../model/live_room/session/live_room_rtc_join_options'
import { isLocalRevision } from '../../../model/live_room/session/live_room_session_revision'
import type { LiveRoomRtcGateway } from '../../../service/live_room/live_room_rtc_gateway'
import type { LiveRoomPublisherGrant } from './live_room_publisher_grant'
import type { LiveRoomSessionCore } from './live_room_session_core'
import { rtcJoinOptionsOf } from './rtc_join_options_of'

const askAgainMs = 5_000

export interface SelfMicrophone {
  readonly isSelfMicrophoneMuted: boolean
}

/**
 * Keeps what the user says and hears as the room has it. It goes by the state alone, whatever changed that: who loses
 * the seat is silent, and who gets one is heard, in every order in which the news arrive.
 */
export class LiveRoomRtcChannel extends Lifetime {
  /** What the engine was told last. */
  #given: LiveRoomRtcJoinOptions | undefined
  #telling: Promise<void> | undefined
  #isAsking = false

  constructor(
    private readonly core: LiveRoomSessionCore,
    private readonly rtc: LiveRoomRtcGateway,
    private readonly grant: LiveRoomPublisherGrant,
    private readonly microphone: SelfMicrophone,
  ) {
    super(core.clock)
    this.effect(() => this.#follow())
  }

  /** Who has a seat is heard at once with the token of a fresh snapshot; else the back end is asked first. */
  takeToken(isFresh: boolean): void {
    this.grant.enter(this.core.snapshot, isFresh)
  }

  async join(): Promise<void> {
    const options = this.#wanted
    if (!options) throw new Error('语音厅 RTC 身份缺失，无法加入语音房')
    this.#given = options
    await this.rtc.join(options)
  }

  #follow(): void {
    const { snapshot } = this.core
    this.grant.follow(snapshot)
    if (!this.#isIn) return
    // A seat that only this phone shows gives no right.
    const isConfirmed = !isLocalRevision(snapshot?.sessionRevision ?? '')
    if (this.grant.isDue && isConfirmed) void this.askForGrant()
    if (!isSame(this.#wanted, this.#given)) void this.#inBackground(() => this.sync())
  }

  /** While it is being joined, the channel gets all at once. After trouble the user may still be in it. */
  get #isIn(): boolean {
    const { rtcPhase } = this.core.state
    return rtcPhase === 'joined' || rtcPhase === 'failed'
  }

  /** The user has used their switch. Fails when the microphone can't be opened. */
  async switchMicrophone(): Promise<void> {
    const microphoneMuted = this.#wanted?.microphoneMuted ?? true
    // Who was muted by a moderator, or has no seat, stays silent.
    if (!this.#given || this.#given.microphoneMuted === microphoneMuted) return
    this.#given = this.#given.copyWith({ microphoneMuted })
    await this.rtc.setMicrophoneMuted(microphoneMuted)
  }

  /** Done when the engine has been told all that holds by then. */
  async sync(): Promise<void> {
    while (!isSame(this.#wanted, this.#given)) {
      this.#telling ??= this.#tell(this.#wanted)
      await this.#telling
    }
  }

  async #tell(wanted: LiveRoomRtcJoinOptions | undefined): Promise<void> {
    // What fails isn't tried again until something else is wanted.
    this.#given = wanted
    try {
      await (wanted && this.rtc.sync(wanted))
    } finally {
      this.#telling = undefined
    }
  }

  get #wanted(): LiveRoomRtcJoinOptions | undefined {
    const { snapshot } = this.core
    return (
      snapshot &&
      rtcJoinOptionsOf(snapshot, {
        mayPublish: this.grant.isGranted,
        isMuted: this.microphone.isSelfMicrophoneMuted,
      })
    )
  }

  /**
   * Asks the back end for the right to be heard, also when it was given before. After a failure it asks
   * again, so that a lost answer keeps nobody silent on their seat. Before the channel is joined, it waits
   * for that.
   */
  async askForGrant(): Promise<void> {
    this.grant.demand()
    if (this.#isAsking || !this.#isIn) return
    this.#isAsking = true
    const isAnswered = await this.#inBackground(async () => {
      await this.grant.obtain()
      await this.sync()
    })
    this.after(isAnswered ? 0 : askAgainMs, () => {
      this.#isAsking = false
      this.#follow()
    })
  }

  /** Runs in a moment, so that what changes together is told together. */
  async #inBackground(work: () => Promise<void>): Promise<boolean> {
    await Promise.resolve()
    try {
      await work()
      return true
    } catch (error) {
      logger.error(`语音厅后台 RTC 同步失败: roomId=${this.core.state.roomId} ${errorDetails(error)}`)
      const fallback = '语音房音频连接失败，可稍后重试'
      if (this.isAlive) this.core.change({ lastErrorMessage: resolveErrorMessage(error, fallback) })
      return false
    }
  }
}

/** The token alone changes nothing: the engine gets it in another way. */
function isSame(one: LiveRoomRtcJoinOptions | undefined, other: LiveRoomRtcJoinOptions | undefined): boolean {
  const { token: _, ...part } = one ?? { token: '' }
  const { token: __, ...otherPart } = other ?? { token: '' }
  return JSON.stringify(part) === JSON.stringify(otherPart)
}
