import type { ComponentChildren } from 'preact'
import type { Route } from './route'
import css from './route_host.module.css'

export interface HostProps {
  readonly route: Route
  readonly children: ComponentChildren
}

/** What a tap beside a dialog or sheet does, and a drag of a sheet out of sight. */
export const dismiss = (route: Route) => route.back(route.options.dismissValue)

export function Barrier({ route, area }: { route: Route; area?: string }) {
  return (
    <div
      class={area ?? css.barrier}
      data-moves={area ? undefined : ''}
      role={route.options.dismissible === false ? 'status' : 'button'}
      aria-label={route.options.barrierLabel ?? '关闭弹窗'}
      // The second tap of two quick ones was meant for what opened the dialog.
      onClick={() => route.phase !== 'entering' && dismiss(route)}
    />
  )
}
