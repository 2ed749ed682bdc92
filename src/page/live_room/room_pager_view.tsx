/*
 * Stacks the rooms in one column and shifts it by the current index plus the finger's distance. A
 * press starts a drag in a ref, moves update it along with the state that redraws the column, and
 * the release clears both and may ask the pager for a neighbouring index. The index itself belongs
 * to the pager.
 */
import type { ComponentChild } from 'preact'
import { useRef, useState } from 'preact/hooks'
import type { LiveRoomPager } from '../../logic/live_room/live_room'
import type { LiveRoomViewData } from '../../model/live_room/room/live_room_view_data'
import css from './live_room_page.module.css'

interface RoomPagerViewProps {
  readonly pager: LiveRoomPager
  readonly isLocked: boolean
  readonly renderRoom: (room: LiveRoomViewData) => ComponentChild
}

interface Drag {
  readonly startY: number
  readonly startedAt: number
  readonly isMoving: boolean
  readonly offset: number
}

/** A finger that moves less than this taps. */
const slack = 10

/** One room fills the page; a swipe up or down leads to the next. Only the rooms beside it are drawn. */
export function RoomPagerView({ pager, isLocked, renderRoom }: RoomPagerViewProps) {
  const { rooms, currentIndex } = pager
  const drag = useRef<Drag | undefined>(undefined)
  const [offset, setOffset] = useState<number | undefined>(undefined)
  const move = (event: PointerEvent & { readonly currentTarget: HTMLElement }) => {
    const { current } = drag
    if (!current) return
    const distance = event.clientY - current.startY
    // Once past the slack, a drag stays a drag, even when the finger returns to its start.
    const isMoving = current.isMoving || Math.abs(distance) > slack
    if (!isMoving) return
    // Captured only now, so that a plain tap still reaches the button under the finger.
    if (!current.isMoving) event.currentTarget.setPointerCapture(event.pointerId)
    // With no room on that side the column follows at a quarter: 80 pixels of finger move it by
    // 20.
    const isAtEnd = !rooms[currentIndex + (distance < 0 ? 1 : -1)]
    const next = isAtEnd ? distance / 4 : distance
    drag.current = { ...current, isMoving, offset: next }
    setOffset(next)
  }
  const end = (event: PointerEvent & { readonly currentTarget: HTMLElement }) => {
    const { current } = drag
    drag.current = undefined
    setOffset(undefined)
    // A cancelled gesture only puts the column back.
    if (!current?.isMoving || event.type === 'pointercancel') return
    const height = event.currentTarget.offsetHeight
    // Pixels per millisecond, with at least 1 below the line to avoid dividing by zero. On a page
    // 800 high, 60 pixels in 100 ms give 0.6 and turn the page; a slow drag needs more than 400
    // pixels.
    const speed = Math.abs(current.offset) / Math.max(1, event.timeStamp - current.startedAt)
    // An upward drag has a negative offset, so from index 2 it leads to 3.
    const target = currentIndex - Math.sign(current.offset)
    const isFar = Math.abs(current.offset) > height / 2 || (speed > 0.4 && Math.abs(current.offset) > 40)
    if (isFar && rooms[target]) pager.onVerticalPageChanged(target)
  }
  return (
    <div
      class={css.pager}
      data-key="live_room_page_view"
      data-glides={(offset === undefined && !pager.isJump) || undefined}
      style={{ transform: `translateY(calc(${-100 * currentIndex}% + ${offset ?? 0}px))` }}
      onPointerDown={(event) => {
        // A second finger must not restart the drag of the first.
        if (isLocked || !event.isPrimary || rooms.length < 2) return
        drag.current = { startY: event.clientY, startedAt: event.timeStamp, isMoving: false, offset: 0 }
      }}
      onPointerMove={move}
      onPointerUp={end}
      onPointerCancel={end}
    >
      {rooms.map((room, at) =>
        Math.abs(at - currentIndex) > 1 ? null : (
          <section
            key={room.summary.roomId}
            class={css.room}
            style={{ top: `${at * 100}%` }}
            inert={at !== currentIndex}
          >
            {renderRoom(room)}
          </section>
        ),
      )}
    </div>
  )
}
