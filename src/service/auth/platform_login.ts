import { Lifetime } from '../../lib_base/controller/lifetime'
import { logger } from '../../lib_base/log/x_log'
import { randomUuid } from '../../lib_base/util/digest'
import { ThirdPartyLoginResult } from '../../model/auth/third_party_login_result'
import { type Clock, nextMicros } from '../../platform/clock/clock'

const answerLimitMs = 60_000

interface Pending {
  /** Comes back with the answer that belongs to this request. */
  readonly state: string
  readonly answer: Promise<ThirdPartyLoginResult>
  readonly fill: (result: ThirdPartyLoginResult) => void
  outcome?: Promise<ThirdPartyLoginResult>
}

/** What the sign-ins by WeChat, QQ and Douyin have in common: one authorisation at a time, and an end to each. */
export abstract class PlatformLogin extends Lifetime {
  #pending: Pending | undefined

  /** The label is the sign-in's name as it stands inside a sentence: QQ's has a blank before it. */
  constructor(
    private readonly key: 'wechat' | 'qq' | 'douyin',
    protected readonly label: '微信登录' | ' QQ 登录' | '抖音登录',
    clock?: Clock,
  ) {
    super(clock)
  }

  /** Registers the app with the kit. A result ends the sign-in here. */
  protected abstract prepare(appId: string, traceId: string): Promise<ThirdPartyLoginResult | undefined>
  /** Sends the user to the other app. A result ends the sign-in here. */
  protected abstract start(
    state: string,
    appId: string,
    traceId: string,
  ): Promise<ThirdPartyLoginResult | undefined>
  /** What a failure of the kit means for the user. Thrown again, it goes to the caller. */
  protected abstract explain(error: unknown, traceId: string): ThirdPartyLoginResult

  protected get name(): string {
    return this.label.trim()
  }

  async login(appId: string): Promise<ThirdPartyLoginResult> {
    const traceId = `${this.key}_login_${nextMicros(this.clock)}`
    if (appId.trim() === '') {
      logger.warning(`${this.name}不可用: traceId=${traceId} appId 为空`)
      return new ThirdPartyLoginResult('unavailable', `当前应用未配置${this.label}`)
    }
    try {
      return await this.#login(appId, traceId)
    } catch (error) {
      return this.explain(error, traceId)
    }
  }

  async #login(appId: string, traceId: string): Promise<ThirdPartyLoginResult> {
    if (!this.#pending) {
      logger.info(`${this.name}开始: traceId=${traceId} appId=${appId} hasUniversalLink=false`)
      const refusal = await this.prepare(appId, traceId)
      if (refusal) return refusal
    }
    // Another sign-in may have gone ahead during the preparation.
    if (this.#pending?.outcome) {
      logger.info(`${this.name}复用进行中请求: traceId=${traceId}`)
      return this.#pending.outcome
    }
    const pending = newPending()
    this.#pending = pending
    pending.outcome = this.#authorise(pending, appId, traceId)
    return pending.outcome
  }

  dispose(): void {
    logger.info(`${this.name}网关释放`)
    this.close()
    this.#pending = undefined
  }

  /** Takes the other app's answer, unless nobody waits for it or it answers another request. */
  protected answer(state: string | undefined, read: () => ThirdPartyLoginResult): void {
    const pending = this.#pending
    if (!pending) return
    if (state !== pending.state) {
      logger.warning(`${this.name}回调已忽略: 授权状态不匹配`)
      return
    }
    pending.fill(read())
  }

  async #authorise(pending: Pending, appId: string, traceId: string): Promise<ThirdPartyLoginResult> {
    let stopWaiting = () => {}
    try {
      const refusal = await this.start(pending.state, appId, traceId)
      if (refusal) pending.fill(refusal)
      stopWaiting = this.clock.after(answerLimitMs, () =>
        pending.fill(new ThirdPartyLoginResult('failed', `${this.label}超时，请重试`.trim())),
      )
      const result = await pending.answer
      logger.info(`${this.name}结束: traceId=${traceId} status=${result.status} message=${result.message}`)
      return result
    } finally {
      stopWaiting()
      if (this.#pending === pending) this.#pending = undefined
    }
  }
}

function newPending(): Pending {
  let fill: Pending['fill'] = () => {}
  const answer = new Promise<ThirdPartyLoginResult>((settle) => {
    fill = settle
  })
  return { state: randomUuid(), answer, fill }
}
