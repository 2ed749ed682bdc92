import type { ReadonlySignal } from '@preact/signals'
import { useLayoutEffect, useState } from 'preact/hooks'
import { BaseRouters } from './base_routers'
import css from './embedded_page.module.css'
import type { NamedPages, PageName } from './open_page'
import { LoadedPageView } from './page_host'
import { Route, type RouteStack } from './route'
import { RouteContext, useRoute } from './route_context'

interface EmbeddedPageProps<Name extends PageName> {
  readonly name: Name
  readonly args: Parameters<NamedPages[Name]>[0]
  /** The page has closed itself, as by its back button. */
  readonly onClosed?: () => void
  /** False while something else of the host covers the page. */
  readonly isShown?: ReadonlySignal<boolean>
  readonly dataKey?: string
}

const nothing = () => {}

/**
 * A named page in another route's view, such as a chat in a voice room's sheet. It fills the box that it is given, and
 * its `route.page` is the route around it. Another page takes another `key`.
 */
export function EmbeddedPage<Name extends PageName>({
  name,
  args,
  onClosed,
  isShown,
  dataKey,
}: EmbeddedPageProps<Name>) {
  const host = useRoute()
  const [route] = useState(() => {
    const stack: RouteStack = {
      get routes() {
        return host?.isVisible && isShown?.value !== false ? [embedded] : []
      },
      isOnlyPage: () => false,
      remove: nothing,
      followBackKey: nothing,
    }
    const embedded: Route = new Route({ kind: 'page', name, args, page: host }, stack)
    return embedded
  })
  useLayoutEffect(() => {
    let isMounted = true
    route.closed.then(() => isMounted && onClosed?.())
    return () => {
      isMounted = false
      route.close()
    }
  }, [route])
  return (
    <div class={css.box} data-key={dataKey}>
      <RouteContext.Provider value={route}>
        <LoadedPageView route={route} entry={BaseRouters.find(name)} onReady={nothing} />
      </RouteContext.Provider>
    </div>
  )
}
