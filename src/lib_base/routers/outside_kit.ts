import type { PhoneKits } from '../../platform/kit/shell_protocol'
import type { OverApp } from '../../platform/outside_app/outside_app'
import { outsideServices } from '../../platform/outside_services'
import { appNavigator } from './navigator'
import { openWebPage } from './open_web_page'

const overApp: OverApp = {
  show: (view, kind = 'dialog') => appNavigator.show({ kind, view }).route,
  openLink: (url, title) => void openWebPage(url, title, { allowDuplicates: true }),
}

/** Another company's kit, such as WeChat's. What it has to show stands over the app. */
export const outsideKit = <K extends keyof PhoneKits>(name: K): PhoneKits[K] =>
  outsideServices.phoneKit(name, overApp)
