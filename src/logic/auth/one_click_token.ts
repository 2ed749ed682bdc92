import { reactive } from '../../lib_base/controller/reactive'
import { logger } from '../../lib_base/log/x_log'
import { type Clock, nextMicros } from '../../platform/clock/clock'
import type { YidunOneClickGateway } from '../../service/auth/yidun_one_click_gateway'

const texts = {
  prepare: {
    skipped: '认证页易盾一键登录跳过: 未配置 businessId',
    started: '认证页易盾一键登录开始准备',
    ended: '认证页易盾一键登录准备结束',
    failed: '认证页易盾一键登录准备失败',
  },
  reprepare: {
    skipped: '认证页易盾一键登录失败后重试跳过: businessId 为空',
    started: '认证页易盾一键登录失败后开始重新预取',
    ended: '认证页易盾一键登录失败后重新预取完成',
    failed: '认证页易盾一键登录失败后重新预取异常',
  },
} as const

/** The operator's token for this phone's own number. It serves one attempt, so a failed one needs another. */
export class OneClickToken {
  @reactive accessor isThere = false
  @reactive accessor isOnItsWay = false

  constructor(
    private readonly gateway: YidunOneClickGateway,
    private readonly businessId: () => string,
    private readonly clock: Clock,
  ) {}

  async prepare(): Promise<void> {
    this.isOnItsWay = true
    await this.#fetch('prepare')
    this.isOnItsWay = false
  }

  reprepare = () => this.#fetch('reprepare')

  async #fetch(kind: keyof typeof texts): Promise<void> {
    const { skipped, started, ended, failed } = texts[kind]
    const businessId = this.businessId()
    if (businessId === '') {
      logger.info(skipped)
      return
    }
    const traceId = `auth_oneclick_${kind}_${nextMicros(this.clock)}`
    logger.info(`${started}: traceId=${traceId}, businessId=${businessId}`)
    try {
      await this.gateway.initIfNeeded(businessId)
      if (kind === 'prepare' && !(await this.gateway.checkVerifyEnable())) {
        logger.warning(`认证页易盾一键登录当前环境不可用: traceId=${traceId}`)
        return
      }
      const hasToken = (await this.gateway.preFetchToken()).trim() !== ''
      this.isThere = hasToken
      logger.info(`${ended}: traceId=${traceId}, hasToken=${hasToken}, isOneClickAvailable=${hasToken}`)
    } catch (error) {
      logger.error(`${failed}: traceId=${traceId}`, { error })
      this.isThere = false
    }
  }
}
