import { render } from 'preact'
import { BaseApp } from './lib_base/base_app'
import { registry } from './lib_base/controller/registry'
import { PageMissingView } from './lib_base/page/page_placeholders'
import { appNavigator } from './lib_base/routers/navigator'
import { openOnlyPage } from './lib_base/routers/open_page'
import { routersObserver } from './lib_base/routers/routers_observer'
import { XApp } from './lib_base/x_app'
import { StartupLogic } from './logic/startup/startup_logic'
import { AppGlobalErrorReporter } from './manager/error/app_global_error_reporter'
import { AppBootstrap } from './manager/init/app_bootstrap'
import { MediaFloatingLayer } from './page/common/media_floating/media_floating_layer'
import { BrowserBackStack } from './platform/history/back_stack'
import { isInsideItself } from './platform/host/app_host'
import { AppRouters } from './routers/app_routers'

const errors = new AppGlobalErrorReporter()

XApp.initXApp({
  pages: AppRouters.pages,
  onError: (error, source) => errors.recordUnhandledError(error, source),
  async body() {
    const root = document.getElementById('app')!
    // A link that leads back here must not start a second app, which would take this one's messages.
    if (isInsideItself()) {
      root.replaceChildren()
      render(<PageMissingView />, root)
      return
    }
    await AppBootstrap.instance.initializeBeforeRunApp()
    await errors.consumeLastFatalSnapshotIfAny()
    registry.put(StartupLogic, new StartupLogic())
    appNavigator.observe(routersObserver)
    appNavigator.useBackStack(new BrowserBackStack(window))
    appNavigator.overlays.insert(() => <MediaFloatingLayer />)
    void openOnlyPage('/')
    root.replaceChildren()
    render(<BaseApp />, root)
  },
})
