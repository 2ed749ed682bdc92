import { render } from 'preact'
import { BaseApp } from './lib_base/base_app'
import { navigator } from './lib_base/routers/navigator'
import { routersObserver } from './lib_base/routers/routers_observer'
import { XApp } from './lib_base/x_app'
import { BrowserBackStack } from './platform/history/back_stack'
import { AppRouters } from './routers/app_routers'

XApp.initXApp({
  pages: AppRouters.pages,
  onError: () => {},
  async body() {
    navigator.observe(routersObserver)
    navigator.useBackStack(new BrowserBackStack(window))
    navigator.replaceAll('/')
    render(<BaseApp />, document.getElementById('app')!)
  },
})
