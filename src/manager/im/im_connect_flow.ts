import { logger } from '../../lib_base/log/x_log'
import { resolveErrorMessage } from '../../lib_base/net/exception_handle'
import type { Attempt } from '../../lib_base/util/attempts'
import type { ImConnectResult } from '../../model/im/im_session'
import { nextMicros } from '../../platform/clock/clock'
import { ImCode, type ImConnectionStatus } from '../../platform/im/im_sdk'
import type { ImConnectionParts } from './im_connection'

/** Ends a flow that has nothing more to do or to say. */
class FlowEnd extends Error {}

/** One attempt to connect the user who is signed in as it begins. */
export class ImConnectFlow {
  /** The flow failed because the service refuses this user's tokens. */
  isTokenRefused = false
  readonly #userId: string
  readonly #trace: string
  readonly #startedAt: number

  constructor(
    private readonly parts: ImConnectionParts,
    private readonly attempt: Attempt,
    private readonly isForced: boolean,
  ) {
    this.#userId = parts.users.userId.trim()
    this.#trace = `traceId=im_connect_${attempt.number}_${nextMicros(parts.clock)}`
    this.#startedAt = parts.clock.elapsed()
  }

  async run(): Promise<void> {
    try {
      await this.#run()
    } catch (error) {
      if (error instanceof FlowEnd || !this.#isCurrent) return
      logger.error(`IM 连接流程异常: ${this.#trace}`, { error })
      this.parts.state.markFailed(resolveErrorMessage(error, '聊天服务连接失败'))
    }
  }

  async #run(): Promise<void> {
    const { engine, state } = this.parts
    const status = await this.#readStatus()
    if (await this.#hasConnection(status, 'IM 连接流程')) {
      return this.#succeed(status === 'connected' ? '复用现有连接' : '等待恢复')
    }

    const isTokenIncorrect = status === 'tokenIncorrect'
    const token = await this.#findToken(isTokenIncorrect)
    let result: ImConnectResult
    if (isTokenIncorrect) {
      this.#log('IM 连接流程检测到 tokenIncorrect 状态，先强制刷新 token', `oldTokenLength=${token.length}`)
      result = await this.#connectWithNewToken(token, 'status=tokenIncorrect')
    } else {
      this.#log('IM 连接流程使用本地 token', `tokenLength=${token.length}`)
      result = await this.#connectWithRecovery(token)
    }
    this.#logResult('IM 连接流程 connect 返回', result)
    if (!isTokenIncorrect && result.code === ImCode.tokenIncorrect) {
      this.#log('IM 连接流程命中 31004，准备强制刷新 token 后重连一次')
      result = await this.#connectWithNewToken(token, 'code=31004')
      this.#logResult('IM 连接流程强制刷新 token 后 connect 返回', result)
    }

    const { code, userId } = result
    if (code !== ImCode.success) {
      logger.warning(`IM 连接流程失败: ${this.#trace}, code=${code}`)
      this.isTokenRefused = code === ImCode.tokenIncorrect
      state.markFailed(`聊天服务连接失败(code=${code})`)
    } else if (userId !== '' && userId !== this.#userId) {
      logger.error(`IM 连接流程失败: ${this.#trace}, reason=user mismatch, userId=${userId}`)
      await engine.destroy({ receivePush: false })
      this.#stopIfStale('stale after destroy')
      state.markFailed('聊天服务连接失败')
    } else {
      await this.#succeed('')
    }
  }

  /** The status of an engine with the present app key, which is made when there is none. */
  async #readStatus(): Promise<ImConnectionStatus> {
    const { engine, state } = this.parts
    const { appKey, createdAppKey } = engine
    state.showConnecting()
    this.#log(
      'IM 连接流程开始',
      `attemptVersion=${this.attempt.number}, forceReconnect=${this.isForced}, appKey=${appKey}, sdkCreated=${engine.isReady}, createdAppKey=${createdAppKey}`,
    )
    if (this.isForced && engine.isReady) {
      this.#log('IM 连接流程准备强制重连')
      await this.#destroyEngine()
    }
    if (!engine.isReady || createdAppKey !== appKey) {
      this.#log('IM 连接流程创建 SDK', `appKey=${appKey}`)
      await this.#createEngine()
    }
    const status = this.isForced ? 'unconnected' : await engine.gateway.getConnectionStatus()
    this.#stopIfStale('stale after status')
    this.#log('IM 连接流程获取当前状态', `status=${status}`)
    return status
  }

  async #findToken(mayBeMissing: boolean): Promise<string> {
    const { state, users } = this.parts
    if (users.imToken.trim() === '' && !mayBeMissing) {
      this.#log('IM 连接流程缺少本地 token，刷新当前用户资料')
      await users.refreshCurrentUserFromServer()
      this.#stopIfStale('stale after user refresh')
    }
    const token = users.imToken.trim()
    if (token !== '' || mayBeMissing) return token
    logger.warning(`IM 连接流程中断: ${this.#trace}, reason=missing local imToken, userId=${this.#userId}`)
    state.markFailed('聊天服务凭证缺失，请重新登录')
    throw new FlowEnd()
  }

  /** An engine that claims to have a connection and gets none is replaced once. */
  async #connectWithRecovery(token: string): Promise<ImConnectResult> {
    const first = await this.#connect(token, 'IM connect 首次返回')
    if (first.code !== ImCode.connectionExists) return first
    if (await this.#hasOwnConnection('IM connect 命中已存在或重连中状态', 'IM connect ')) return connected

    this.#log('IM connect 开始销毁重建 SDK')
    await this.#destroyEngine()
    await this.#createEngine()
    const second = await this.#connect(token, 'IM connect 重试返回')
    if (second.code !== ImCode.connectionExists) return second
    return (await this.#hasOwnConnection('IM connect 重试后状态', 'IM connect 重试')) ? connected : second
  }

  async #connectWithNewToken(oldToken: string, reason: string): Promise<ImConnectResult> {
    const { users } = this.parts
    const name = 'IM token 强制刷新'
    this.#log(`${name}重连开始`, `reason=${reason}, oldTokenLength=${oldToken.length}`)
    const isRefreshed = await users.refreshCurrentUserImToken()
    this.#stopIfStale('refresh retry result null')
    const token = users.imToken.trim()
    if (!isRefreshed || token === '') {
      logger.warning(`${name}重连中断: ${this.#trace}, reason=refresh failed, hasToken=${token !== ''}`)
      return { code: ImCode.tokenIncorrect, userId: '' }
    }
    this.#log(`${name}成功，准备销毁重建 SDK`, `tokenChanged=${token !== oldToken}`)
    await this.#destroyEngine()
    await this.#createEngine()
    return this.#connect(token, `${name}重连返回`)
  }

  async #connect(token: string, logName: string): Promise<ImConnectResult> {
    const result = await this.parts.engine.gateway.connect(token)
    this.#logResult(logName, result)
    this.#stopIfStale('stale after connect')
    return result
  }

  async #createEngine(): Promise<void> {
    await this.parts.engine.create()
    this.#stopIfStale('stale after create')
  }

  async #destroyEngine(): Promise<void> {
    await this.parts.engine.destroy()
    this.#stopIfStale('stale after destroy')
    this.parts.state.status = 'unconnected'
  }

  async #hasOwnConnection(logName: string, flowName: string): Promise<boolean> {
    const status = await this.parts.engine.gateway.getConnectionStatus()
    this.#stopIfStale('stale after connect')
    this.#log(logName, `status=${status}`)
    return this.#hasConnection(status, flowName)
  }

  /** Whether the engine is connected already, or gets its connection back in time. */
  async #hasConnection(status: ImConnectionStatus, flowName: string): Promise<boolean> {
    const { state, onKickedOffline } = this.parts
    state.applyRead(status)
    if (status === 'kickedOfflineByOtherClient') {
      logger.warning(`${flowName}中断: ${this.#trace}, reason=kicked offline`)
      onKickedOffline()
      throw new FlowEnd()
    }
    // The engine connects as soon as there is a network, and then sends what waits. A new one would lose that.
    if (status === 'networkUnavailable') this.#stop('network unavailable')
    if (status === 'suspend') {
      await state.waitForConnected()
      this.#stopIfStale('stale after suspend wait')
    }
    return state.isConnected
  }

  async #succeed(how: string): Promise<void> {
    this.parts.state.markConnected()
    await this.parts.onConnected()
    const elapsedMs = Math.round(this.parts.clock.elapsed() - this.#startedAt)
    this.#log(`IM 连接流程${how}成功`, `elapsedMs=${elapsedMs}`)
  }

  /** Neither a newer flow, a logout nor another user has come in between. */
  get #isCurrent(): boolean {
    const { users } = this.parts
    const isSameUser = users.isLogin && users.userId.trim() === this.#userId
    return isSameUser && this.attempt.isCurrent
  }

  #stopIfStale(reason: string): void {
    if (!this.#isCurrent) this.#stop(reason)
  }

  #stop(reason: string): never {
    this.#log('IM 连接流程终止', `reason=${reason}`)
    throw new FlowEnd()
  }

  #log(name: string, values = ''): void {
    logger.info(`${name}: ${this.#trace}${values && `, ${values}`}`)
  }

  #logResult(name: string, { code, userId }: ImConnectResult): void {
    this.#log(name, `code=${code}, userId=${userId}`)
  }
}

/** What a flow ends with that found the engine connected. */
const connected: ImConnectResult = { code: ImCode.success, userId: '' }
