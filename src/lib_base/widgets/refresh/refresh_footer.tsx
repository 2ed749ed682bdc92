import { useEffect, useRef } from 'preact/hooks'
import type { RefreshController, RefreshWork } from '../../controller/refresh_controller'
import { Spinner } from '../basic/spinner'
import css from './easy_refresh.module.css'

export interface RefreshFooterTexts {
  readonly dragText?: string
  readonly failedText?: string
}

interface RefreshFooterProps {
  readonly controller: RefreshController
  readonly onLoad: RefreshWork
  readonly loadAhead?: number
  readonly texts?: RefreshFooterTexts
}

/** How long a list that refused to load is left alone. */
const refusedMs = 1000

/** The line below a list. It loads more when it comes near; after a failure also when it is touched. */
export function RefreshFooter({ controller, onLoad, loadAhead = 70, texts = {} }: RefreshFooterProps) {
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

  useEffect(() => {
    if (phase === 'refused') {
      const timer = setTimeout(() => controller.resetFooter(), refusedMs)
      return () => clearTimeout(timer)
    }
    if ((phase !== 'idle' && phase !== 'fail') || !line.current) return
    // After a failure, or a page that added nothing, the line must have gone and come again.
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
  }, [phase, controller, loadAhead])

  const text = {
    idle: texts.dragText ?? '下拉刷新',
    refused: texts.dragText ?? '下拉刷新',
    running: '正在加载...',
    noMore: '已经到底了',
    fail: texts.failedText ?? '失败了',
  }[phase]
  const canTap = phase === 'idle' || phase === 'fail'
  return (
    <button ref={line} type="button" class={css.footer} disabled={!canTap} onClick={load}>
      {phase === 'running' && <Spinner size={16} stroke={1.6} />}
      {text}
    </button>
  )
}
