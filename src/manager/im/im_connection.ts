import { logger } from '../../lib_base/log/x_log'
import { Attempts } from '../../lib_base/util/attempts'
import { SingleFlight } from '../../lib_base/util/single_flight'
import type { Clock } from '../../platform/clock/clock'
import type { ImConnectionStatus } from '../../platform/im/im_sdk'
import type { UserManager } from '../user/user_manager'
import type { UserSession } from '../user/user_session'
import { ImConnectFlow } from './im_connect_flow'
import type { ImConnectionState } from './im_connection_state'
import type { ImUserEngine } from './im_user_engine'

export interface ImConnectionParts {
  readonly engine: ImUserEngine
  readonly state: ImConnectionState
  readonly users: UserManager
  readonly clock: Clock
  /** Done when what depends on the connection is up to date. */
  readonly onConnected: () => Promise<void>
  /** The account is in use on another device. */
  readonly onKickedOffline: () => unknown
}

/** Gets the signed-in user connected. What drops later the engine restores by itself. */
export class ImConnection {
  /** The connect flows, of which the newest counts. */
  readonly #attempts = new Attempts()
  /** One flow for each sign-in. */
  readonly #flows = new SingleFlight<void, UserSession>()
  #isTokenRefused = false

  constructor(private readonly parts: ImConnectionParts) {}

  /** Done when the user is connected or it has failed; the state tells which. */
  async connect(forceReconnect: boolean): Promise<void> {
    const { engine, state, users } = this.parts
    const { appKey } = engine
    const { userId, session } = users
    if (appKey === '') {
      logger.warning(`IM ensureConnected 失败: 缺少 appKey, userId=${userId}`)
      state.show('failed', '融云配置缺失，请稍后重试')
      return
    }
    if (!forceReconnect && state.isConnected && engine.isReady) {
      logger.info(`IM ensureConnected 复用已连接会话: userId=${userId}, appKey=${appKey}`)
      await this.parts.onConnected()
      return
    }
    if (this.#flows.isRunning(session)) {
      logger.info(
        `IM ensureConnected 复用进行中的连接任务: userId=${userId}, forceReconnect=${forceReconnect}`,
      )
    } else {
      logger.info(
        `IM ensureConnected 开始: userId=${userId}, forceReconnect=${forceReconnect}, appKey=${appKey}, phase=${state.phase}, status=${state.status ?? null}`,
      )
    }
    await this.#flows.run(() => this.#run(forceReconnect), session)
  }

  async #run(forceReconnect: boolean): Promise<void> {
    this.#isTokenRefused = false
    const flow = new ImConnectFlow(this.parts, this.#attempts.begin(), forceReconnect)
    await flow.run()
    this.#isTokenRefused = flow.isTokenRefused
  }

  /** Makes the running flow stop at its next step. */
  close(): void {
    this.#attempts.cancel()
    this.parts.state.release()
  }

  /** Makes the engine early, so that this device's history can be read before there is a connection. */
  async prepareLocalCache(): Promise<void> {
    const { engine, users } = this.parts
    const { appKey } = engine
    const skip = (reason: string) => logger.info(`IM 本地缓存准备跳过: ${reason}`)
    if (!users.isLogin) return skip('未登录')
    if (appKey === '') return skip('缺少 appKey')
    if (engine.isReady && engine.createdAppKey === appKey) return skip('SDK 已复用现有 appKey')
    // A flow that runs makes the same engine, and whoever comes first makes it for both.
    await engine.create()
    logger.info(`IM 本地缓存准备完成: appKey=${appKey}`)
  }

  /** The engine reports a change of its own accord. */
  handleStatusChanged(status: ImConnectionStatus | undefined): void {
    const { state } = this.parts
    logger.info(`IM 连接状态变更: from=${state.status ?? null}, to=${status ?? null}`)
    // The flow that just failed has heard this already, and has tried a new token.
    if (status === 'tokenIncorrect' && this.#isTokenRefused) return
    state.applyReport(status)
    if (status === 'connected') void this.parts.onConnected()
    if (status === 'kickedOfflineByOtherClient') {
      logger.warning('IM 连接状态变更: 顶号下线，开始触发强制退出')
      this.parts.onKickedOffline()
    }
    if (status === 'tokenIncorrect') {
      logger.warning('IM 连接状态变更: tokenIncorrect，开始刷新 IM token 并重连')
      void this.connect(true)
    }
  }
}
