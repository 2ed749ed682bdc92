import { Lifetime } from '../../../lib_base/controller/lifetime'
import { TimeoutError, withTimeLimit } from '../../../lib_base/controller/time_limit'
import { errorDetails } from '../../../lib_base/log/error_details'
import { logger } from '../../../lib_base/log/x_log'
import { resolveErrorMessage } from '../../../lib_base/net/exception_handle'
import { type Attempt, Attempts } from '../../../lib_base/util/attempts'
import type { LiveRoomRtcEvent } from '../../../model/live_room/session/live_room_rtc_event'
import type { ImConnectionStatus } from '../../../platform/im/im_sdk'
import type { LiveRoomRtcGateway } from '../../../service/live_room/live_room_rtc_gateway'
import type { LiveRoomRtcChannel } from './live_room_rtc_channel'
import type { LiveRoomSessionCore } from './live_room_session_core'
import type { LiveRoomSessionSnapshots } from './live_room_session_snapshots'

const recoveryDelayMs = 700
const recoveryLimitMs = 12_000
/** Between two recoveries that nobody asked for. */
const restMs = 12_000
const badLossRate = 0.25
const badReportsInARow = 3

/** Makes the connection to the room's sound, and makes it again when it breaks: one attempt at a time. */
export class LiveRoomRtcConnection extends Lifetime {
  readonly #attempts = new Attempts(this)
  #isRecovering = false
  #cancelScheduled: (() => void) | undefined
  #recoveredAt: number | undefined
  #badReports = 0
  /** Without IM there is no network, and nothing to be won by trying. */
  #isImLost = false

  constructor(
    private readonly core: LiveRoomSessionCore,
    private readonly rtc: LiveRoomRtcGateway,
    private readonly channel: LiveRoomRtcChannel,
    private readonly snapshots: LiveRoomSessionSnapshots,
  ) {
    super(core.clock)
  }

  /** Fails when the user doesn't get into the channel, unless a recovery has taken over by then. */
  async connect(): Promise<void> {
    const attempt = this.#attempts.begin()
    try {
      await this.#join(attempt)
    } catch (error) {
      if (!attempt.isCurrent) return
      this.#giveUpWith(resolveErrorMessage(error, '语音房音频连接失败，可稍后重试'))
      throw error
    }
  }

  async #join(attempt: Attempt, beforeJoining?: () => Promise<void>): Promise<void> {
    this.core.change({ rtcPhase: 'preparing' })
    await this.rtc.prepare()
    if (!attempt.isCurrent) return
    this.core.change({ rtcPhase: 'prepared' })
    await beforeJoining?.()
    if (!attempt.isCurrent) return
    await this.channel.join()
    if (attempt.isCurrent) this.core.change({ rtcPhase: 'joined' })
  }

  // Trouble

  /** The engine has reported something. */
  handle(event: LiveRoomRtcEvent): void {
    if (event.kind === 'sdkError') {
      this.#badReports = 0
      this.#recoverSoon(event.message || event.kind)
    }
    if (event.kind !== 'networkStats') return
    this.#badReports = event.packageLostRate >= badLossRate ? this.#badReports + 1 : 0
    if (this.#badReports < badReportsInARow) return
    this.#badReports = 0
    // The sound still comes through: that can wait for the next reports.
    if (this.#restLeftMs === 0) this.#recoverSoon('poor network')
    else logger.info(`语音厅 RTC 恢复触发已合并到冷却窗口: cooldownLeftMs=${this.#restLeftMs}`)
  }

  handleImStatus(status: ImConnectionStatus | undefined): void {
    const { phase, rtcPhase } = this.core.state
    if (phase !== 'active' || (rtcPhase !== 'joined' && rtcPhase !== 'failed')) {
      this.#isImLost = false
      return
    }
    if (status === 'connected') {
      if (this.#isImLost || rtcPhase === 'failed') this.#recoverSoon('im reconnected')
      this.#isImLost = false
    } else if (status !== 'connecting' && status !== 'kickedOfflineByOtherClient') {
      this.#isImLost = true
      this.#unschedule('im_disconnected_before_recovery_start')
      logger.info(`语音厅 IM 连接状态等待 RTC 恢复: roomId=${this.core.state.roomId} status=${status}`)
      this.core.change({ rtcRecoveryState: 'scheduled', rtcNetworkQuality: 'weak', lastErrorMessage: '' })
    }
  }

  get #restLeftMs(): number {
    if (this.#recoveredAt === undefined) return 0
    return Math.max(0, this.#recoveredAt + restMs - this.clock.elapsed())
  }

  /** After the rest that follows each recovery, so that a bad network isn't made worse. */
  #recoverSoon(reason: string): void {
    if (this.#isRecovering || this.#cancelScheduled || this.core.state.phase !== 'active') return
    const delayMs = Math.max(recoveryDelayMs, this.#restLeftMs)
    logger.info(`语音厅 RTC 恢复已排队: roomId=${this.core.state.roomId} reason=${reason} delayMs=${delayMs}`)
    this.core.change({ rtcRecoveryState: 'scheduled', lastErrorMessage: '' })
    this.#cancelScheduled = this.after(delayMs, () => {
      this.#cancelScheduled = undefined
      void this.#recover(reason)
    })
  }

  #unschedule(reason: string): void {
    if (this.#cancelScheduled) logger.info(`语音厅 RTC 恢复排队已取消: reason=${reason}`)
    this.#cancelScheduled?.()
    this.#cancelScheduled = undefined
  }

  /** Ends all attempts; the back end has put the user out. */
  giveUp(): void {
    this.#unschedule('rtc_kicked')
    this.#attempts.cancel()
    this.#isImLost = false
  }

  /** The user is back in the app. A first attempt that is still under way may go on. */
  async recoverAfterResume(): Promise<void> {
    const { rtcPhase, rtcRecoveryState, rtcNetworkQuality } = this.core.state
    const isBad = rtcNetworkQuality === 'weak' || rtcNetworkQuality === 'poor'
    if (rtcRecoveryState !== 'idle' || rtcPhase === 'failed' || isBad) await this.recoverNow('app_resumed')
  }

  async recoverNow(reason: string): Promise<void> {
    if (this.#isRecovering) return
    this.#unschedule(reason)
    this.#isImLost = false
    await this.#recover(reason)
  }

  async #recover(reason: string): Promise<void> {
    const { core } = this
    // Who was put out of the channel stays out.
    if (this.#isImLost || !core.snapshot || core.state.phase !== 'active') return
    const attempt = this.#attempts.begin()
    const about = `roomId=${core.state.roomId} reason=${reason}`
    this.#isRecovering = true
    this.#recoveredAt = this.clock.elapsed()
    logger.info(`语音厅 RTC 恢复开始: ${about}`)
    core.change({ rtcRecoveryState: 'recovering', lastErrorMessage: '' })
    try {
      await withTimeLimit(this.#joinAgain(attempt), recoveryLimitMs, this.clock)
      if (!attempt.isCurrent) return
      logger.info(`语音厅 RTC 恢复成功: ${about}`)
      core.change({
        rtcRecoveryState: 'idle',
        rtcNetworkQuality: 'unknown',
        rtcPackageLostRate: 0,
        lastErrorMessage: '',
      })
    } catch (error) {
      if (!attempt.isCurrent) return
      logger.error(`语音厅 RTC 恢复失败: ${about}`, { error })
      this.#attempts.cancel()
      // Whatever is still under way must not open the microphone later.
      void this.rtc.leave().catch(() => {})
      const isLate = error instanceof TimeoutError
      core.change({ rtcNetworkQuality: 'poor' })
      this.#giveUpWith(
        isLate
          ? `语音房音频恢复超时(${recoveryLimitMs}ms)`
          : resolveErrorMessage(error, '语音房音频恢复失败'),
      )
    } finally {
      this.#isRecovering = false
    }
  }

  #giveUpWith(reason: string): void {
    const failed = { rtcPhase: 'failed', rtcRecoveryState: 'failed' } as const
    this.core.change({ ...failed, lastErrorMessage: reason, rtcFailure: reason })
  }

  async #joinAgain(attempt: Attempt): Promise<void> {
    await this.rtc.leave().catch((error) => {
      logger.warning(`语音厅 RTC 恢复离房失败，继续尝试重入: ${errorDetails(error)}`)
    })
    if (attempt.isCurrent) await this.#join(attempt, () => this.#refreshToken())
  }

  /** Without a fresh view of the room, the user comes back silent. */
  async #refreshToken(): Promise<void> {
    this.channel.takeToken(false)
    try {
      if (await this.snapshots.fetch('rtc_recovery')) this.channel.takeToken(true)
    } catch (error) {
      logger.warning(`语音厅 RTC 恢复补拉房态失败，将以保守静音重入: ${errorDetails(error)}`)
    }
  }
}
