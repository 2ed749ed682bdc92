import { useEffect } from 'preact/hooks'
import icon from '../../assets/startup/app_icon_clean.svg'
import { registry } from '../../lib_base/controller/registry'
import { definePage } from '../../lib_base/routers/page_entry'
import { StartupLogic } from '../../logic/startup/startup_logic'
import { runStartup } from './startup_flow'
import css from './startup_page.module.css'

/** The app's icon, until the first page is there. */
export const startupPage = definePage({
  view: ({ route }) => {
    useEffect(() => void runStartup(registry.find(StartupLogic), route), [route])
    return (
      <main class={css.page} data-key="startup_page">
        <img class={css.icon} src={icon} alt="" />
      </main>
    )
  },
})
