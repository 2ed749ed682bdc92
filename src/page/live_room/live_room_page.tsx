/*
 * Builds the page of a live room and fits it to its width. The logic made for the route supplies
 * the room, and without one nothing is drawn. LiveRoomPage measures itself and passes the scale on
 * twice, as the CSS variable `--u` and as a prop, while the state of the room's entry decides what
 * fills the page. Rooms lays out the pager first, then the notices, effects and switch panel.
 */
import { useLayoutEffect, useRef, useState } from 'preact/hooks'
import { px } from '../../lib_base/ext/px'
import { definePage } from '../../lib_base/routers/page_entry'
import { AppSystemUiRegion } from '../../lib_base/widgets/basic/app_system_ui_region'
import { getPageStateView } from '../../lib_base/widgets/state/page_state_view'
import { LiveRoomPageLogic } from '../../logic/live_room/live_room_page_logic'
import { lightIcons } from '../../platform/system_bars/system_bars'
import { RoomEffectsView } from './effects/room_effects_view'
import css from './live_room_page.module.css'
import { LiveRoomSwitchPanel } from './live_room_switch_panel'
import { RoomPagerView } from './room_pager_view'
import { LiveRoomLoadErrorView, RoomNotices } from './room_states'
import { RoomScene } from './scene/room_scene'
import type { VisitProps } from './visit'

export const liveRoomPage = definePage({
  create: (route) => new LiveRoomPageLogic(route),
  view: ({ logic, route }) =>
    logic.room ? (
      <AppSystemUiRegion style={lightIcons}>
        <LiveRoomPage page={logic} room={logic.room} route={route} />
      </AppSystemUiRegion>
    ) : null,
})

/** Everything in a room is drawn for a width of 375 and grows with the page. */
function LiveRoomPage(props: VisitProps) {
  const { room, page } = props
  const box = useRef<HTMLElement>(null)
  const [scale, setScale] = useState(1)
  // A layout effect runs before the browser paints, so the page isn't first seen at scale 1. It
  // runs once, which works because the `main` element is there in each entry state; inside the
  // state view it could come too late to be observed.
  useLayoutEffect(() => {
    const element = box.current
    if (!element) return
    // A box 750 wide gives 2, one 300 wide gives 0.8.
    const measure = () => setScale(element.offsetWidth / 375)
    measure()
    const observer = new ResizeObserver(measure)
    observer.observe(element)
    return () => observer.disconnect()
  }, [])
  return (
    <main ref={box} class={css.page} style={{ '--u': px(scale) }} data-key="live_room_page">
      {getPageStateView(
        room.entry,
        () => (
          <Rooms {...props} scale={scale} />
        ),
        {
          errorWidget: <LiveRoomLoadErrorView entry={room.entry} onBack={page.leave} />,
        },
      )}
    </main>
  )
}

function Rooms(props: VisitProps & { readonly scale: number }) {
  const { room } = props
  const { pager, entry } = room
  // While this holds, only the pager is mounted and it is locked; an open switch panel locks it
  // too.
  const isEntering = entry.shouldShowEntryBackgroundOnly(room.currentRoomId)
  return (
    <div class={css.fill} data-key="live_room_foreground_stack">
      <RoomPagerView
        pager={pager}
        isLocked={pager.isSwitchPanelOpen || isEntering}
        renderRoom={(viewData) => <RoomScene {...props} viewData={viewData} />}
      />
      {!isEntering && (
        <>
          <RoomNotices room={room} />
          <RoomEffectsView {...props} />
          <LiveRoomSwitchPanel {...props} />
        </>
      )}
    </div>
  )
}
