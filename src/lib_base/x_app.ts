import { options } from 'preact'
import { fileStore } from '../platform/files/browser_file_store'
import { exitApp, onUncaughtErrors } from '../platform/host/app_host'
import { browserLifeCycle } from '../platform/host/app_life_cycle'
import { drawTextsEasily } from './comm/drawn_texts'
import { logger } from './log/x_log'
import { BaseRouters } from './routers/base_routers'
import type { PageEntry } from './routers/page_entry'
import { Device } from './service/device'
import { messageBar } from './widgets/basic/message_bar'

/** Where an uncaught error came from. */
type ErrorSource = 'zone' | 'preact_framework' | 'platform_dispatcher'

export type ErrorCallback = (error: unknown, source: ErrorSource) => unknown

export class XApp {
  /** Starts the process: the base library first, then the app's own `body`, which ends by showing the app. */
  static initXApp(app: {
    readonly body: () => Promise<void>
    readonly onError: ErrorCallback
    readonly pages: readonly PageEntry[]
  }): void {
    drawTextsEasily()
    handleError(async () => {
      logger.init(fileStore)
      browserLifeCycle.onChange((state) => state === 'hidden' && void logger.flush())
      await Device.initPackageInfo()
      BaseRouters.getPages.push(...app.pages)
      await app.body()
    }, app.onError)
  }
}

/** Runs the body, and tells the callback of every error that nobody caught, then and later. The app lives on. */
export function handleError(body: () => Promise<void>, onError: ErrorCallback): void {
  const seen = new WeakSet<object>()
  const report = (message: string, source: ErrorSource) => async (error: unknown) => {
    // An error of a view comes by again as an uncaught one.
    if (typeof error === 'object' && error !== null) {
      if (seen.has(error)) return
      seen.add(error)
    }
    logger.error(message, { error })
    try {
      await onError(error, source)
    } catch (failure) {
      logger.error(`全局异常回调执行失败: source=${source}`, { error: failure })
    }
  }
  const uncaught = report('Zone 未捕获异常', 'zone')
  onUncaughtErrors({
    thrown: report('Platform dispatcher 未捕获异常', 'platform_dispatcher'),
    rejected: uncaught,
  })
  onViewErrors(report('Preact 框架异常', 'preact_framework'))
  void (async () => body())().catch(uncaught)
}

/** The renderer's hook for errors of views, which its tools use too. Its types don't name it. */
function onViewErrors(listener: (error: unknown) => void): void {
  const hooks = options as { __e?: (error: unknown, ...rest: unknown[]) => void }
  const next = hooks.__e
  hooks.__e = (error, ...rest) => {
    listener(error)
    next?.(error, ...rest)
  }
}

export class AppExitUtil {
  /** Ends the app for good. */
  static closeApp(): void {
    messageBar.closeAll()
    exitApp()
  }
}
