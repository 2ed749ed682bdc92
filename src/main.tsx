import { render } from 'preact'
import { BaseApp } from './lib_base/base_app'
import { BaseRouters } from './lib_base/routers/base_routers'
import { navigator } from './lib_base/routers/navigator'
import { routersObserver } from './lib_base/routers/routers_observer'
import { BrowserBackStack } from './platform/history/back_stack'
import { AppRouters } from './routers/app_routers'

BaseRouters.getPages.push(...AppRouters.pages)
navigator.observe(routersObserver)
navigator.useBackStack(new BrowserBackStack(window))
navigator.replaceAll('/')
const root = document.getElementById('app')
if (root) render(<BaseApp />, root)
