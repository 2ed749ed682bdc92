import { useRoute } from '../routers/route_context'
import { XAppBar } from '../widgets/basic/x_app_bar'
import { StateBusyWidget, StateErrorWidget } from '../widgets/state/view_state_widget'
import css from './page.module.css'

/** The placeholder's bar. A page inside another one has none: the way back is the other's. */
const Bar = () => (useRoute()?.page ? null : <XAppBar title="" />)

/** While a page's code is on its way. */
export const PageLoadingView = () => (
  <main class={css.placeholder}>
    <Bar />
    <div class={`${css.body} ${css.late}`}>
      <StateBusyWidget />
    </div>
  </main>
)

/** A page's code didn't come, or the page broke. */
export const PageFailedView = ({ onRetry }: { onRetry: () => void }) => (
  <main class={css.placeholder} data-key="page_failed">
    <Bar />
    <div class={css.body}>
      <StateErrorWidget actionLabel="重试" onPressed={onRetry} />
    </div>
  </main>
)

/** What a web page's frame shows when its link led back to the app. */
export const PageMissingView = () => (
  <main class={css.placeholder}>
    <div class={css.body}>
      <StateErrorWidget message="页面不存在" />
    </div>
  </main>
)
