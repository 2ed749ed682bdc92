import type { ComponentChildren } from 'preact'
import { useLayoutEffect } from 'preact/hooks'
import { BaseRouters } from './base_routers'
import { LoadedPage } from './page_host'
import type { Route } from './route'
import css from './route_host.module.css'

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
        <LoadedPage route={route} entry={BaseRouters.find(route.name)} onReady={onReady} />
      )}
    </Host>
  )
}

function BuiltView({ route, onReady }: ModalHostProps) {
  useLayoutEffect(onReady, [])
  return <>{route.options.view?.(route)}</>
}

interface HostProps {
  readonly route: Route
  readonly children: ComponentChildren
}

const dismiss = (route: Route) => {
  if (route.options.dismissible !== false) route.close(route.options.dismissValue)
}

function Barrier({ route, area }: { route: Route; area?: string }) {
  return (
    <div
      class={area ?? css.barrier}
      data-moves={area ? undefined : ''}
      role={route.options.dismissible === false ? 'status' : 'button'}
      aria-label={route.options.barrierLabel ?? '关闭弹窗'}
      onClick={() => dismiss(route)}
    />
  )
}

const DialogHost = ({ route, children }: HostProps) => (
  <>
    <Barrier route={route} />
    <div class={css.body} data-moves="">
      {children}
    </div>
  </>
)

/**
 * A sheet lies at the end of a scroller that can be scrolled until the sheet is gone: so it follows the finger, and a
 * list in it hands the drag over when it is at its top, all by the browser's own scrolling.
 */
function SheetHost({ route, children }: HostProps) {
  const follow = (event: Event) => {
    const scroller = event.currentTarget as HTMLElement
    const sheet = scroller.firstElementChild as HTMLElement
    const gone = Math.min(1, -scroller.scrollTop / sheet.offsetHeight)
    const barrier = scroller.previousElementSibling as HTMLElement
    barrier.style.opacity = gone > 0 ? String(1 - gone) : ''
    if (gone > 0.99) dismiss(route)
  }
  return (
    <>
      <div class={css.barrier} data-moves="" />
      <div
        class={css.scroller}
        data-fixed={route.options.enableDrag === false || undefined}
        onScroll={follow}
      >
        <div class={css.sheetBody} data-moves="">
          {children}
        </div>
        <Barrier route={route} area={css.beside} />
      </div>
    </>
  )
}
