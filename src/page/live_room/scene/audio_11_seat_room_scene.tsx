import type { ComponentChild } from 'preact'
import { DrawnOnce } from '../../../lib_base/widgets/list/drawn_once'
import { LiveRoomUserProfileTarget } from '../../../model/live_room/people/live_room_user_profile_target'
import type { LiveRoomMessageItem } from '../../../model/live_room/room/live_room_records'
import type { Audio11SeatRoomViewData } from '../../../model/live_room/room/live_room_view_data'
import { AudioRoomPromoSection } from '../banner/audio_room_promo_section'
import { LiveRoomMessageFeed } from '../feed/live_room_message_feed'
import { openUserCard } from '../people/open_user_card'
import css from './audio_11_seat_room_scene.module.css'
import { AudioRoomBottomBar } from './audio_room_bottom_bar'
import { AudioRoomHeaderSection } from './audio_room_header_section'
import { AudioRoomSeatStage } from './audio_room_seat_stage'
import { LiveRoomBackgroundLayer } from './room_background'
import type { RoomSceneProps } from './room_scene'

export interface AudioRoomProps extends RoomSceneProps {
  readonly viewData: Audio11SeatRoomViewData
}

/** A voice room: who sits where, and what the user can do. */
export function Audio11SeatRoomScene(props: AudioRoomProps) {
  const { viewData, room } = props
  const { roomId } = viewData.summary
  const canInteract = room.canUseRoomInteractions(roomId)
  const isOnMic = canInteract && room.rights.isCurrentUserOnMic
  const isCurrentRoom = room.currentRoomId === roomId
  const openSender = (line: LiveRoomMessageItem) => {
    // A line can still be tapped after the user has left the room, so that is checked at the tap.
    if (!room.canUseRoomInteractions(roomId)) return
    const source = line.kind === 'gift' ? 'giftMessage' : 'publicMessage'
    void openUserCard(props, LiveRoomUserProfileTarget.fromMessage(line, source))
  }
  return (
    <div class={css.scene} data-key={`audio11_seat_scene_${roomId}`} data-on-mic={isOnMic || undefined}>
      <LiveRoomBackgroundLayer url={viewData.backgroundUrl} />
      <AudioRoomHeaderSection {...props} />
      <AudioRoomSeatStage {...props} />
      <div class={css.messages} data-key={`live_room_message_area_${roomId}`}>
        {/* The feed reads the lines itself, and isn't drawn again with the rest of the room. */}
        <DrawnOnce
          of={[roomId, props.scale, isCurrentRoom, canInteract]}
          render={() => (
            <LiveRoomMessageFeed
              readRoom={() => room.pager.roomOf(roomId) ?? viewData}
              scale={props.scale}
              isCurrentRoom={isCurrentRoom}
              showsAnnouncement={canInteract}
              onSenderTap={openSender}
            />
          )}
        />
      </div>
      <AudioRoomPromoSection {...props} />
      <AudioRoomBottomBar {...props} />
    </div>
  )
}

interface OverMessagesProps {
  readonly isOnMic: boolean
  readonly dataKey?: string
  readonly children: ComponentChild
}

/** Lies over a room's messages, on the whole width, and lets every touch through. */
export const OverMessages = ({ isOnMic, dataKey, children }: OverMessagesProps) => (
  <div class={`${css.scene} ${css.layer}`} data-on-mic={isOnMic || undefined}>
    <div class={css.overMessages} data-key={dataKey}>
      {children}
    </div>
  </div>
)
