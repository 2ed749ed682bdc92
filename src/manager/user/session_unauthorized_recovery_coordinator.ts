import { registry } from '../../lib_base/controller/registry'
import { logger } from '../../lib_base/log/x_log'
import type { ApiHookContext } from '../../lib_base/net/api_client'
import { briefly } from '../../lib_base/net/send_or_find'
import { appNavigator } from '../../lib_base/routers/navigator'
import { openOnlyPage } from '../../lib_base/routers/open_page'
import { DisplayFormatters } from '../../lib_base/util/display_formatters'
import { SingleFlight } from '../../lib_base/util/single_flight'
import { XDialog } from '../../lib_base/widgets/dialog/x_dialog'
import { nextMicros } from '../../platform/clock/clock'
import { UserManager } from './user_manager'

const loginRoute = '/auth'

/** Ends the local session once when the back end or the IM service says that it is over, and tells the user. */
export class SessionUnauthorizedRecoveryCoordinator {
  static readonly instance = new SessionUnauthorizedRecoveryCoordinator()
  readonly #flow = new SingleFlight<void>()
  /** Runs while the user closes the account: the session may end before they read that it is done. */
  closingAccount: Promise<void> | undefined

  /** Whether the user is being told, and led to the login page. */
  get isRunning(): boolean {
    return this.#flow.isRunning()
  }

  /** The HTTP client's hook. The request that found out ends at once; nobody shows anything for it. */
  readonly handle = async ({ request, result }: ApiHookContext): Promise<'consume'> => {
    const user = registry.tryFind(UserManager)
    const hasLoginSession = user?.isLogin ?? false
    logger.warning(
      `统一未授权恢复命中: code=${result.code}, path=${request.path}, hasLoginSession=${hasLoginSession}`,
    )
    // A late reply to a request of an earlier session says nothing about this one.
    if (hasLoginSession && request.token.trim() === user?.token.trim()) void this.#forceLogout()
    return 'consume'
  }

  /** The account has signed in on another device. */
  async handleKickedOffline(): Promise<void> {
    const hasLoginSession = registry.tryFind(UserManager)?.isLogin ?? false
    logger.warning(`统一未授权恢复命中顶号下线: hasLoginSession=${hasLoginSession}`)
    if (hasLoginSession) await this.#forceLogout()
  }

  async #forceLogout(): Promise<void> {
    if (this.#flow.isRunning()) logger.info('统一强制下线流程复用进行中的任务')
    try {
      await this.#flow.run(() => this.#run())
    } catch (error) {
      logger.error('统一强制下线流程执行失败', { error })
    }
  }

  async #run(): Promise<void> {
    const traceId = `forced_logout_${nextMicros()}`
    logger.warning(`统一强制下线流程开始: traceId=${traceId}`)
    const user = registry.tryFind(UserManager)
    const session = user?.session
    // On a dead line that takes a minute, in which nothing else can be done.
    if (this.closingAccount) await briefly(this.closingAccount).catch(() => {})
    if (!user || !session?.isCurrent) return
    const token = DisplayFormatters.tokenForLog(user.token)
    logger.info(`统一强制下线开始清理本地会话: userId=${user.userId}, token=${token}`)
    await user.clearLogin()
    const confirmed = await this.#tellUser()
    logger.info(`统一强制下线弹窗结果: traceId=${traceId}, confirmed=${confirmed}`)
    this.#openLogin()
    logger.info(`统一强制下线流程结束: traceId=${traceId}`)
  }

  async #tellUser(): Promise<boolean | undefined> {
    // Pages on top may close themselves now that nobody is signed in; the notice stays.
    const page = appNavigator.routes.find((route) => route.kind === 'page')
    if (!page) {
      logger.info('统一强制下线弹窗跳过: 无可用 context')
      return undefined
    }
    return XDialog.showAlert({
      title: '登录已失效',
      message: '当前登录账号已过期或在其他设备登录',
      confirmText: '确定',
      barrierDismissible: false,
      showCloseButton: false,
      constraints: { maxWidth: 335 },
      page,
    })
  }

  #openLogin(): void {
    const current = appNavigator.topPage
    if (!current) {
      logger.info('统一强制下线路由跳转跳过: navigator 未就绪')
    } else if (current.name === loginRoute) {
      logger.info('统一强制下线路由跳转跳过: 当前已在登录页')
    } else {
      logger.info(`统一强制下线路由跳转执行: target=${loginRoute}`)
      void openOnlyPage(loginRoute)
    }
  }
}
