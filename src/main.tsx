import { render } from 'preact'
import { navigator } from './lib_base/routers/navigator'
import { RouteHost } from './lib_base/routers/route_host'
import { BrowserBackStack } from './platform/history/back_stack'
import { AppRouters } from './routers/app_routers'

const entries = new Map(AppRouters.pages.map((entry) => [entry.name, entry]))
navigator.useBackStack(new BrowserBackStack(window))
navigator.replaceAll('/')
const root = document.getElementById('app')
if (root) render(<RouteHost entries={entries} />, root)
