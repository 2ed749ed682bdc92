import { useEffect, useErrorBoundary, useLayoutEffect, useState } from 'preact/hooks'
import type { BaseLogic } from '../controller/base_logic'
import { PageFailedView, PageLoadingView } from '../page/page_placeholders'
import { OpenedPage } from './opened_page'
import type { AnyPage, PageEntry } from './page_entry'
import type { Route } from './route'
import css from './route_host.module.css'

/** A page that is slower than this comes in with the placeholder. */
const patienceMs = 100

interface PageHostProps {
  readonly route: Route
  readonly entry: PageEntry
  readonly onReady: () => void
}

export const PageHost = (props: PageHostProps) => (
  <div class={css.body} data-moves="">
    <LoadedPageView {...props} />
  </div>
)

/** What a route's entry loads, with its controller. */
export function LoadedPageView({ route, entry, onReady }: PageHostProps) {
  const [opened] = useState(() => new OpenedPage(route, entry))
  const content = opened.content
  const [isSlow, setSlow] = useState(false)
  // One page's fault leaves the others whole.
  const [fault, retry] = useErrorBoundary()
  useLayoutEffect(() => {
    opened.load()
    const timer = setTimeout(() => {
      setSlow(true)
      onReady()
    }, patienceMs)
    return () => clearTimeout(timer)
  }, [opened, onReady])
  useLayoutEffect(() => {
    if (content !== 'loading') onReady()
  }, [content, onReady])

  return (
    <>
      {content === 'loading' && isSlow && <PageLoadingView />}
      {content === 'failed' && <PageFailedView onRetry={opened.load} />}
      {fault ? (
        <PageFailedView onRetry={retry} />
      ) : (
        typeof content === 'object' && <PageView {...content} route={route} />
      )}
    </>
  )
}

interface PageViewProps {
  readonly page: AnyPage
  readonly logic: BaseLogic | undefined
  readonly route: Route
}

function PageView({ page, logic, route }: PageViewProps) {
  useEffect(() => {
    logic?.shown()
  }, [logic])
  const View = page.view
  return <View logic={logic} route={route} />
}
