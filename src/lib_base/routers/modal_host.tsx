import { useLayoutEffect } from 'preact/hooks'
import type { Route } from './route'
import css from './route_host.module.css'

interface ModalHostProps {
  readonly route: Route
  readonly onReady: () => void
}

/** The barrier over the page, and the dialog or sheet on it. */
export function ModalHost({ route, onReady }: ModalHostProps) {
  useLayoutEffect(onReady, [])
  return route.kind === 'dialog' ? <DialogHost route={route} /> : <SheetHost route={route} />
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

const View = ({ route }: { route: Route }) => <>{route.options.view?.(route)}</>

const DialogHost = ({ route }: { route: Route }) => (
  <>
    <Barrier route={route} />
    <div class={css.body} data-moves="">
      <View route={route} />
    </div>
  </>
)

/**
 * A sheet lies at the end of a scroller that can be scrolled until the sheet is gone: so it follows the finger, and a
 * list in it hands the drag over when it is at its top, all by the browser's own scrolling.
 */
function SheetHost({ route }: { route: Route }) {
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
          <View route={route} />
        </div>
        <Barrier route={route} area={css.beside} />
      </div>
    </>
  )
}
