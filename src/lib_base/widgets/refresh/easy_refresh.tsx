import type { ComponentChild } from 'preact'
import { useMemo, useRef } from 'preact/hooks'
import type { RefreshController, RefreshWork } from '../../controller/refresh_controller'
import { Spinner } from '../basic/spinner'
import css from './easy_refresh.module.css'
import { RefreshFooter, type RefreshFooterTexts } from './refresh_footer'
import { usePull } from './use_pull'

/** A pull this long refreshes when the finger lets go. */
const triggerDistance = 100

export interface EasyRefreshProps {
  readonly controller: RefreshController
  /** Without it the list can't be pulled. */
  readonly onRefresh?: RefreshWork
  /** Without it the list has no footer. */
  readonly onLoad?: RefreshWork
  /** How near its end may come before more is loaded, in pixels. */
  readonly loadAhead?: number
  readonly headerColor?: string
  readonly footerTexts?: RefreshFooterTexts
  readonly children: ComponentChild
  /** The element that scrolls, for whoever needs to scroll it or to know where it stands. */
  readonly scrollerRef?: (element: HTMLElement | null) => void
  readonly dataKey?: string
  /** The key of the element that scrolls. */
  readonly scrollKey?: string
}

/** A scrolling area that is pulled down to refresh, and that loads more when its end comes near. */
export function EasyRefresh(props: EasyRefreshProps) {
  const { controller, onRefresh, onLoad, headerColor = '#000', footerTexts, scrollerRef } = props
  const scroller = useRef<HTMLElement | null>(null)
  const header = useRef<HTMLDivElement>(null)
  const work = useRef(onRefresh)
  work.current = onRefresh
  const canPull = onRefresh !== undefined
  const listener = useMemo(() => {
    // The finger moves the header without redrawing anything.
    const show = (distance: number) => {
      const pulled = Math.min(1, distance / triggerDistance)
      header.current?.style.setProperty('--pulled', String(pulled))
      header.current?.toggleAttribute('data-pulling', distance > 0)
    }
    const onRelease = (distance: number) => {
      show(0)
      if (distance >= triggerDistance && work.current) void controller.refresh(work.current)
    }
    return canPull ? { onPull: show, onRelease } : undefined
  }, [controller, canPull])
  usePull(scroller, listener)

  return (
    <div class={css.area} data-key={props.dataKey}>
      <div
        class={css.scroller}
        data-key={props.scrollKey}
        ref={(element) => {
          scroller.current = element
          scrollerRef?.(element)
        }}
      >
        {props.children}
        {onLoad && (
          <RefreshFooter
            controller={controller}
            scroller={scroller}
            onLoad={onLoad}
            loadAhead={props.loadAhead}
            texts={footerTexts}
          />
        )}
      </div>
      {canPull && (
        <div
          ref={header}
          class={css.header}
          style={{ color: headerColor }}
          data-running={controller.header === 'running' || undefined}
          role="status"
          aria-label={controller.header === 'running' ? '正在刷新' : undefined}
        >
          <Spinner size={22} stroke={2.4} />
        </div>
      )}
    </div>
  )
}
