/*
 * Draws the panel that leads out of a room: buttons to exit or minimize, up to four rooms visited
 * before, and the recommended ones. Whether it is open is kept by the pager, not here; the scrim
 * asks the pager to close it, and a tap on a room asks the pager to open that room. Exit and
 * minimize go to the page instead. A section without rooms is left out, heading included.
 */
import { useComputed } from '@preact/signals'
import { LoadAssetImage } from '../../lib_base/widgets/basic/load_image'
import type { LiveRoomSummary } from '../../model/live_room/room/live_room_records'
import { LiveRoomTypeRegistry } from '../../model/live_room/room/live_room_type'
import { LineIcon } from '../common/icons/line_icon'
import css from './live_room_switch_panel.module.css'
import { LiveRoomImage } from './pieces/live_room_image'
import type { VisitProps } from './visit'

const exitPath = 'M14 4H6.5A1.5 1.5 0 0 0 5 5.5v13A1.5 1.5 0 0 0 6.5 20H14M10 12h10.5M17 8.5l3.5 3.5-3.5 3.5'
const minimizePath = 'M9.5 4v5.5H4M14.5 4v5.5H20M9.5 20v-5.5H4M14.5 20v-5.5H20'

/** Leads out of the room, into the floating window, or to other rooms. */
export function LiveRoomSwitchPanel({ page, room }: VisitProps) {
  const { pager } = room
  const isOpen = pager.isSwitchPanelOpen
  // Read by `useComputed`, as the room itself changes with each line that somebody writes.
  const { recentRooms, recommendedRooms } = useComputed(() => room.currentRoom.switchPanelData).value
  // Computed as well, so a new room record with the same id doesn't draw the panel again.
  const currentRoomId = useComputed(() => room.currentRoomId).value
  // With fewer than four rooms `slice` returns what there is, and an empty list hides the section
  // below.
  const recent = recentRooms.slice(0, 4)
  // Called while drawing, this only remembers the room and returns the handler; `openRoom` runs on
  // the tap. The parameter hides the outer `room`, but `pager` was taken from the outer one
  // before. `void` marks that nobody waits for the result.
  const open = (room: LiveRoomSummary) => () => void pager.openRoom(room.roomId)
  // The panel stays mounted while closed, and `inert` then keeps its buttons from taking focus or
  // clicks. `|| undefined` drops `data-open` altogether, since `false` would be written out as
  // text and still match a selector that asks only for the attribute. `data-current` on the rooms
  // works the same way.
  return (
    <div class={css.layer} data-open={isOpen || undefined} inert={!isOpen}>
      <button
        type="button"
        class={css.scrim}
        data-key="live_room_switch_panel_scrim"
        aria-label="关闭"
        onClick={() => pager.closeSwitchPanel()}
      />
      <aside class={css.panel} data-key="live_room_switch_panel">
        <div class={css.actions}>
          <Action name="exit" label="退出" path={exitPath} onTap={page.exit} />
          <Action name="minimize" label="最小化" path={minimizePath} onTap={() => void page.minimize()} />
        </div>
        {recent.length > 0 && (
          <section>
            <h2>你访问过的派对</h2>
            <div class={css.recent} data-key="live_room_switch_recent_list">
              {recent.map((other) => (
                <button
                  key={other.roomId}
                  type="button"
                  class={css.visited}
                  data-key={`live_room_switch_recent_${other.roomId}`}
                  data-current={other.roomId === currentRoomId || undefined}
                  onClick={open(other)}
                >
                  <Cover room={other} />
                  <strong>{other.roomName}</strong>
                  <small>最近访问过</small>
                </button>
              ))}
            </div>
          </section>
        )}
        {recommendedRooms.length > 0 && (
          <section class={css.others}>
            <h2>为你推荐</h2>
            <div class={css.list} data-key="live_room_switch_recommend_list">
              {recommendedRooms.map((other) => (
                <button
                  key={other.roomId}
                  type="button"
                  class={css.other}
                  data-key={`live_room_switch_recommend_${other.roomId}`}
                  data-current={other.roomId === currentRoomId || undefined}
                  onClick={open(other)}
                >
                  <Cover room={other} />
                  <span class={css.about}>
                    <strong>{other.roomName}</strong>
                    <small>
                      <LoadAssetImage url="assets/live_room/icons/audio_room_heat_gift_icon.webp" />
                      {other.heatText}
                    </small>
                  </span>
                  <i>{LiveRoomTypeRegistry.resolve(other.preferredType).displayName}</i>
                </button>
              ))}
            </div>
          </section>
        )}
      </aside>
    </div>
  )
}

/**
 * The room's name goes along as the label of the placeholder.
 */
const Cover = ({ room: { coverUrl, roomName } }: { readonly room: LiveRoomSummary }) => (
  <span class={css.cover}>
    <LiveRoomImage source={coverUrl} placeholderStyle="voice" placeholderLabel={roomName} />
  </span>
)

interface ActionProps {
  readonly name: string
  readonly label: string
  readonly path: string
  readonly onTap: () => void
}

/**
 * `name` serves only the key, as in `live_room_switch_exit_button`; `label` is what the user
 * reads.
 */
const Action = ({ name, label, path, onTap }: ActionProps) => (
  <button type="button" class={css.action} data-key={`live_room_switch_${name}_button`} onClick={onTap}>
    <span data-ink="">
      <LineIcon path={path} size={22} />
    </span>
    {label}
  </button>
)
