import { reactive } from '../../lib_base/controller/reactive'
import { logger } from '../../lib_base/log/x_log'
import type { ImSessionPhase } from '../../model/im/im_session'
import type { Clock } from '../../platform/clock/clock'
import type { ImConnectionStatus } from '../../platform/im/im_sdk'

const connectWaitTimeoutMs = 8000

interface StatusMeaning {
  readonly phase: ImSessionPhase
  /** For the user. */
  readonly text: string
  /** The engine is still at it: whoever waits for the connection goes on waiting. */
  readonly isUnsettled: boolean
}

const settled = (phase: ImSessionPhase, text: string): StatusMeaning => ({ phase, text, isUnsettled: false })
const unsettled = (phase: ImSessionPhase, text: string): StatusMeaning => ({ phase, text, isUnsettled: true })

const connecting = unsettled('connecting', '正在连接聊天服务...')
const notConnected = settled('disconnected', '聊天服务暂未连接')

/** What each status of the engine means. */
const meanings: Readonly<Record<ImConnectionStatus, StatusMeaning>> = {
  networkUnavailable: settled('disconnected', '网络不可用，聊天能力已离线'),
  connected: settled('connected', ''),
  connecting,
  unconnected: notConnected,
  kickedOfflineByOtherClient: settled('disconnected', '当前登录账号已过期或在其他设备登录'),
  tokenIncorrect: settled('connecting', '聊天服务凭证已失效，正在重新连接...'),
  connUserBlocked: settled('disconnected', '聊天状态已变化，请稍后重试'),
  signOut: unsettled('disconnected', '聊天连接已断开，正在重新连接...'),
  suspend: unsettled('connecting', '聊天服务恢复中，请稍候...'),
  timeout: settled('failed', '聊天连接超时，请稍后重试'),
  unknown: notConnected,
}

/** How the connection stands, for the screens that show it and the flows that wait for it. */
export class ImConnectionState {
  @reactive accessor phase: ImSessionPhase = 'idle'
  /** For the user; '' while all is well. */
  @reactive accessor statusText = ''
  @reactive accessor status: ImConnectionStatus | undefined
  #endWait = () => {}

  constructor(private readonly clock: Clock) {}

  get isConnected(): boolean {
    return this.phase === 'connected' && this.status === 'connected'
  }

  show(phase: ImSessionPhase, statusText: string): void {
    this.phase = phase
    this.statusText = statusText
  }

  #showMeaning({ phase, text }: StatusMeaning): void {
    this.show(phase, text)
  }

  /** Someone connects now, so an engine that isn't connected yet soon will be. */
  showConnecting(): void {
    this.#showMeaning(connecting)
  }

  /** A connect flow has asked the engine how it stands. */
  applyRead(status: ImConnectionStatus): void {
    this.status = status
    const meaning = meanings[status]
    this.#showMeaning(meaning === notConnected ? connecting : meaning)
  }

  /** The engine has reported a change. */
  applyReport(status: ImConnectionStatus | undefined): void {
    this.status = status
    const meaning = status ? meanings[status] : notConnected
    this.#showMeaning(meaning)
    if (!meaning.isUnsettled) this.release()
  }

  markConnected(): void {
    this.applyReport('connected')
    logger.info('IM 已标记为连接成功')
  }

  markFailed(message: string): void {
    this.show('failed', message)
    this.release()
    logger.warning(`IM 已标记为连接失败: message=${message}`)
  }

  /** True when the engine gets its connection back in time. */
  async waitForConnected(): Promise<boolean> {
    this.release()
    if (!this.isConnected) {
      await new Promise<void>((done) => {
        const cancel = this.clock.after(connectWaitTimeoutMs, done)
        this.#endWait = () => {
          cancel()
          done()
        }
      })
    }
    return this.isConnected
  }

  /** Nobody waits any longer. */
  release(): void {
    this.#endWait()
  }
}
