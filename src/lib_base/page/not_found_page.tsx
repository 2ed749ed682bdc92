/*
 * Defines the page for an unknown address: a title bar and nothing else.
 */
import { definePage } from '../routers/page_entry'
import { XAppBar } from '../widgets/basic/x_app_bar'
import css from './page.module.css'

export const notFoundPage = definePage({
  view: () => (
    <main class={css.page} data-key="not_found_page">
      <XAppBar title="页面不存在" />
    </main>
  ),
})
