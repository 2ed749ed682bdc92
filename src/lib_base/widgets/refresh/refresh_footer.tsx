import type { RefObject } from 'preact'
import { useEffect, useMemo, useRef, useState } from 'preact/hooks'
import type { RefreshController, RefreshWork } from '../../controller/refresh_controller'
import { Spinner } from '../basic/spinner'
import css from './easy_refresh.module.css'
import { usePull } from './use_pull'

export interface RefreshFooterTexts {
  readonly dragText?: string
  readonly runningText?: string
  readonly noMoreText?: string
  readonly failedText?: string
}

interface RefreshFooterProps {
  readonly controller: RefreshController
  readonly scroller: RefObject<HTMLElement | null>
  readonly onLoad: RefreshWork
  readonly loadAhead?: number
  readonly texts?: RefreshFooterTexts
}

/** A pull this long loads more when the finger lets go. */
const triggerDistance = 70
/** How long a list that refused to load is left alone. */
const refusedMs = 1000

/** The line below a list. It loads more when it comes near, is touched, or is pulled up. */
export function RefreshFooter(props: RefreshFooterProps) {
  const { controller, scroller, onLoad, loadAhead = 70, texts = {} } = props
  const line = useRef<HTMLButtonElement>(null)
  const work = useRef(onLoad)
  work.current = onLoad
  const phase = controller.footer
  /** Where the line stood before the last page came. */
  const placeBefore = useRef<number | undefined>(undefined)
  const load = () => {
    const place = line.current?.offsetTop
    return controller.load(async () => {
      const result = await work.current()
      placeBefore.current = result === 'success' ? place : undefined
      return result
    })
  }

  const canLoad = phase === 'idle' || phase === 'fail'
  const [isPulled, setPulled] = useState(false)
  const listener = useMemo(() => {
    const onPull = (distance: number) => setPulled(distance >= triggerDistance)
    const onRelease = (distance: number) => {
      setPulled(false)
      if (distance >= triggerDistance) void load()
    }
    return canLoad ? { onPull, onRelease } : undefined
  }, [controller, canLoad])
  usePull(scroller, listener, 'end')

  useEffect(() => {
    if (phase === 'refused') {
      const timer = setTimeout(() => controller.resetFooter(), refusedMs)
      return () => clearTimeout(timer)
    }
    if (!canLoad || !line.current) return
    // After a failure, or a page that added nothing, the line loads again only when it has been out of sight.
    let isArmed = phase === 'idle' && line.current.offsetTop !== placeBefore.current
    const observer = new IntersectionObserver(
      (entries) => {
        const isNear = entries.at(-1)?.isIntersecting
        if (isNear && isArmed) load()
        isArmed ||= !isNear
      },
      { root: line.current.parentElement, rootMargin: `${loadAhead}px` },
    )
    observer.observe(line.current)
    return () => observer.disconnect()
  }, [phase, canLoad, controller, loadAhead])

  const text = {
    idle: texts.dragText ?? '下拉刷新',
    refused: texts.dragText ?? '下拉刷新',
    running: texts.runningText ?? '正在加载...',
    noMore: texts.noMoreText ?? '已经到底了',
    fail: texts.failedText ?? '失败了',
  }[phase]
  return (
    <button ref={line} type="button" class={css.footer} disabled={!canLoad} onClick={() => load()}>
      {phase === 'running' && <Spinner size={16} stroke={1.6} />}
      {isPulled ? '释放开始' : text}
    </button>
  )
}
