import { logger } from '../../lib_base/log/x_log'
import type { ApiHookContext, ApiRealNameAuthRequiredDisposition } from '../../lib_base/net/api_client'
import { appNavigator } from '../../lib_base/routers/navigator'
import { openPage } from '../../lib_base/routers/open_page'
import type { Route } from '../../lib_base/routers/route'

const verificationRoute = '/settings/real-name-auth'

/** Opens the verification page, once, when the back end refuses a request until the user has shown who they are. */
export class RealNameAuthRequiredCoordinator {
  static readonly instance = new RealNameAuthRequiredCoordinator()
  #opened: Promise<unknown> | undefined
  /** The home page leads there once: its tabs ask again whenever they are seen, so that nobody would get away. */
  #home: Route | undefined

  readonly handle = async ({
    request,
    result,
  }: ApiHookContext): Promise<ApiRealNameAuthRequiredDisposition> => {
    logger.warning(`统一实名认证引导命中: code=${result.code}, path=${request.path}, msg=${result.msg ?? ''}`)
    return this.#openVerification() ? 'consume' : 'passthrough'
  }

  /** True when the page is open, or already was. */
  #openVerification(): boolean {
    const current = appNavigator.topPage
    if (!current) {
      logger.info('统一实名认证引导跳转跳过: navigator 未就绪')
      return false
    }
    if (current.name === verificationRoute) {
      logger.info('统一实名认证引导跳转跳过: 当前已在实名认证页')
      return true
    }
    if (this.#opened) {
      logger.info('统一实名认证引导复用进行中的路由跳转')
      return true
    }
    if (current === this.#home) {
      logger.info('统一实名认证引导跳转跳过: 首页已引导过')
      return false
    }
    if (current.name === '/home') this.#home = current
    logger.info(`统一实名认证引导跳转执行: target=${verificationRoute}`)
    const opened = openPage(verificationRoute)
    this.#opened = opened
    void opened.finally(() => {
      if (this.#opened === opened) this.#opened = undefined
    })
    return true
  }
}
