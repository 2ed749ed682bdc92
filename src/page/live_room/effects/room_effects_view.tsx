/*
 * Draws two layers over a room: an overlay for the one effect that is active, and the gift combos,
 * wrapped in OverMessages. The active item comes from the room's effects, and an overlay hands the
 * item's id back through `onCompleted`, which calls `complete` there. The combos belong to the
 * current room, whose messages they read through the pager.
 */
import type { LiveRoom } from '../../../logic/live_room/live_room'
import { liveRoomEffectQueueConfig } from '../../../logic/live_room/room/room_effects'
import { LiveRoomEffectOverlay } from '../../common/effects/live_room_effect_overlay'
import { OverMessages } from '../scene/audio_11_seat_room_scene'
import { LiveRoomEntryEffectOverlay } from './live_room_entry_effect_overlay'
import { LiveRoomGiftComboOverlay } from './live_room_gift_combo_overlay'

interface RoomEffectsViewProps {
  readonly room: LiveRoom
  readonly scale: number
}

/** What shines over the room: gifts that fill the screen, who enters in style, and who gave what to whom. */
export function RoomEffectsView({ room, scale }: RoomEffectsViewProps) {
  const { effects, pager, rights } = room
  const onCompleted = (itemId: string) => effects.complete(itemId)
  const isOnMic = rights.isCurrentUserOnMic
  // The id is also the combo overlay's key, so another room mounts a fresh overlay and takes over
  // no combos from the last one.
  const { currentRoomId: roomId } = room
  return (
    <>
      <LiveRoomEffectOverlay
        item={effects.active}
        config={liveRoomEffectQueueConfig}
        onCompleted={onCompleted}
        renderEntry={(item) => (
          <LiveRoomEntryEffectOverlay key={item.id} {...{ item, isOnMic, onCompleted }} />
        )}
        dataKey="live_room_effect_overlay"
      />
      <OverMessages isOnMic={isOnMic} dataKey={`live_room_gift_combo_foreground_overlay_${roomId}`}>
        <LiveRoomGiftComboOverlay
          key={roomId}
          roomId={roomId}
          readFeed={() => pager.roomOf(roomId)?.messageFeed ?? []}
          scale={scale}
        />
      </OverMessages>
    </>
  )
}
