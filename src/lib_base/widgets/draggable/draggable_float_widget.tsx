import type { ComponentChild } from 'preact'
import { useLayoutEffect, useRef } from 'preact/hooks'
import { px } from '../../ext/px'
import css from './draggable_float_widget.module.css'
import type { DraggableFloatWidgetBaseConfig } from './float_bounds'
import { FloatingWindow } from './floating_window'

interface DraggableFloatWidgetProps {
  readonly width: number
  readonly height: number
  readonly config: DraggableFloatWidgetBaseConfig
  readonly children: ComponentChild
}

/** A small window that a finger moves about above the pages; let go, it glides to the nearer side. */
export function DraggableFloatWidget({ width, height, config, children }: DraggableFloatWidgetProps) {
  const element = useRef<HTMLDivElement>(null)
  useLayoutEffect(() => {
    const window = new FloatingWindow(element.current!, { width, height }, config)
    return () => window.close()
  }, [width, height, config])
  return (
    <div ref={element} class={css.window} style={{ width: px(width), height: px(height) }}>
      {children}
    </div>
  )
}
