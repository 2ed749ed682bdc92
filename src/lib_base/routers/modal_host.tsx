/*
 * Draws one open dialog or sheet. The route's kind picks the frame, and its options decide the
 * content: a `view` function is called directly, while a route without one is looked up by name
 * and loaded as a page.
 */
import { useLayoutEffect } from 'preact/hooks'
import { Barrier, type HostProps } from './barrier'
import { BaseRouters } from './base_routers'
import { LoadedPageView } from './page_host'
import type { Route } from './route'
import css from './route_host.module.css'
import { SheetHost } from './sheet_host'

interface ModalHostProps {
  readonly route: Route
  readonly onReady: () => void
}

/** The barrier over the page, and the dialog or sheet on it. */
export function ModalHost({ route, onReady }: ModalHostProps) {
  const Host = route.kind === 'dialog' ? DialogHost : SheetHost
  return (
    <Host route={route}>
      {route.options.view ? (
        <BuiltView route={route} onReady={onReady} />
      ) : (
        <LoadedPageView route={route} entry={BaseRouters.find(route.name)} onReady={onReady} />
      )}
    </Host>
  )
}

function BuiltView({ route, onReady }: ModalHostProps) {
  // A built view has nothing to load, so it reports ready after its first render, before the
  // browser paints. The empty list keeps later renders from reporting again.
  useLayoutEffect(onReady, [])
  return <>{route.options.view?.(route)}</>
}

const DialogHost = ({ route, children }: HostProps) => (
  <>
    <Barrier route={route} />
    <div class={css.body} data-moves="">
      {children}
    </div>
  </>
)
