/*
 * Lays the host and ten guests out as buttons on a stage. For each place, the host's seat or the
 * result of seatOf is drawn by a tile, and a tap hands that same seat to tapSeat. Positions turn
 * into percentages of the stage, so they follow its real width, while the avatar's size is worked
 * out in pixels from the page's scale. The question whether somebody speaks travels down as a
 * function, and each tile asks it for its own user.
 */
import { LoadAssetImage } from '../../../lib_base/widgets/basic/load_image'
import { emptySeat } from '../../../model/live_room/room/live_room_entry_preview'
import type { LiveRoomSeatData } from '../../../model/live_room/room/live_room_records'
import { isTaken } from '../../../model/live_room/room/live_room_seats'
import type { Audio11SeatRoomViewData } from '../../../model/live_room/room/live_room_view_data'
import { LineIcon } from '../../common/icons/line_icon'
import { LiveRoomAvatar } from '../pieces/live_room_image'
import type { AudioRoomProps } from './audio_11_seat_room_scene'
import { audioRoomIcons } from './audio_room_icons'
import css from './audio_room_seat_stage.module.css'
import { tapSeat } from './tap_seat'

/** Where each seat stands, in points of a stage of 345 by 303; the host's is 0. */
const places = [
  [0, 139.5, 0],
  [1, 0, 0],
  [2, 279, 0],
  [3, 0, 106],
  [4, 93, 106],
  [5, 186, 106],
  [6, 279, 106],
  [7, 0, 212],
  [8, 93, 212],
  [9, 186, 212],
  [10, 279, 212],
] as const

/** The host and ten guests. */
export function AudioRoomSeatStage(props: AudioRoomProps) {
  const { viewData, room } = props
  const { roomId } = viewData.summary
  // Asked once for the whole stage, so the eleven buttons are enabled or disabled together,
  // whoever sits on them.
  const canTap = room.canUseRoomInteractions(roomId)
  return (
    <section class={css.stage} aria-label="麦位">
      <i class={css.meteor} />
      <i class={css.meteor} />
      <i class={css.meteor} />
      {places.map(([index, x, y]) => {
        // Place 0 must not go to seatOf: its fallback by position would read seats[-1] there, and
        // the empty seat it makes is a guest's.
        const seat = index === 0 ? viewData.hostSeat : seatOf(viewData, index)
        return (
          <button
            key={index}
            type="button"
            class={css.tile}
            style={{ left: `${(x / 345) * 100}%`, top: `${(y / 303) * 100}%` }}
            data-key={
              index === 0 ? `live_room_host_seat_${roomId}` : `live_room_seat_${roomId}_${seat.seatIndex}`
            }
            disabled={!canTap}
            onClick={() => void tapSeat(props, seat)}
          >
            <SeatTile seat={seat} roomId={roomId} scale={props.scale} isSpeaking={room.audio.isSpeaking} />
          </button>
        )
      })}
    </section>
  )
}

/**
 * Finds a guest's seat in four steps, from the surest sign to the weakest. For index 3 it looks
 * for seatIndex 3, then for an id that ends in "seat_3", then takes seats[2], and at last makes up
 * an empty seat. When two seats carry the same seatIndex, the later one wins. A seat found by its
 * id or position keeps its own seatIndex, and that is what its key and a tap on it use.
 */
function seatOf({ seats }: Audio11SeatRoomViewData, index: number): LiveRoomSeatData {
  return (
    seats.findLast(({ seatIndex }) => seatIndex === index) ??
    seats.find(({ seatId }) => seatId.endsWith(`seat_${index}`)) ??
    seats[index - 1] ?? {
      ...emptySeat,
      seatId: `seat_${index}`,
      userId: `seat_${index}`,
      seatIndex: index,
      displayName: '空位',
    }
  )
}

interface SeatTileProps {
  readonly seat: LiveRoomSeatData
  readonly roomId: string
  readonly scale: number
  /** The tile calls this itself, so that only this seat is drawn again when its user speaks. */
  readonly isSpeaking: (rtcUserId: string) => boolean
}

/**
 * Draws one seat from top to bottom: picture with badges, name, heat. The avatar shrinks while its
 * user speaks: at scale 1.2 it is 56 pixels (46.5 × 1.2 = 55.8, rounded) instead of 60. A taken
 * seat without a picture gets the same icon as an empty one, but still shows its name.
 */
function SeatTile({ seat, roomId, scale, isSpeaking }: SeatTileProps) {
  const { status, avatar, displayName, isHost, userId } = seat
  const isSeated = isTaken(seat)
  // The order matters: isSpeaking is asked only for a taken seat, so an rtcUserId left on a free
  // one can't start the ripple.
  const speaks = isSeated && isSpeaking(seat.rtcUserId)
  const person = userId.trim()
  // In room 8, user 5 gets live_room_host_seat_avatar_8_5 as host and live_room_seat_avatar_8_5 as
  // guest. The key is set only when the seat is taken and the trimmed user id isn't blank.
  const avatarKey = `live_room_${isHost ? 'host_' : ''}seat_avatar_${roomId}_${person}`
  return (
    <>
      <span
        class={css.avatar}
        data-speaking={speaks || undefined}
        data-key={isSeated && person !== '' ? avatarKey : undefined}
      >
        {speaks && (
          <span
            class={css.ripple}
            data-key={`live_room_seat_speaking_ripple_${seat.seatIndex}_${seat.rtcUserId}`}
          >
            <i />
            <i />
            <i />
          </span>
        )}
        {isSeated && avatar.trim() !== '' ? (
          <LiveRoomAvatar
            size={Math.round((speaks ? 46.5 : 50) * scale)}
            avatar={avatar}
            avatarFrameUrl={seat.avatarFrameUrl}
            avatarFrame={seat.avatarFrame}
            name={displayName}
            scene="heroCompact"
          />
        ) : (
          <span class={css.empty}>
            <LoadAssetImage url="assets/live_room/icons/audio_room_empty_seat_icon.webp" />
          </span>
        )}
        {status === 'muted' && <Badge name="muted" path={audioRoomIcons.microphoneOff} label="已闭麦" />}
        {status === 'locked' && <Badge name="locked" path={audioRoomIcons.lock} label="已锁麦" />}
        {isSeated && seat.isNetworkWeak && (
          <Badge name="weak" path={audioRoomIcons.weakNetwork} label="网络较差" />
        )}
      </span>
      <span class={css.name}>
        {isHost ? (
          <>
            <b>主持</b>·主持人
          </>
        ) : status === 'locked' ? (
          '已锁麦'
        ) : (
          displayName
        )}
      </span>
      <span class={css.heat}>
        <LoadAssetImage url="assets/live_room/icons/audio_room_heat_gift_icon.webp" />
        {seat.heatText}
      </span>
    </>
  )
}

interface BadgeProps {
  readonly name: 'muted' | 'locked' | 'weak'
  readonly path: string
  readonly label: string
}

/**
 * The icon says nothing to a screen reader by itself, so the span takes the role of an image with
 * the label as its name. Muted and locked exclude each other, as both come from the seat's one
 * status, but the weak network badge can stand beside either.
 */
const Badge = ({ name, path, label }: BadgeProps) => (
  <span class={css.badge} data-kind={name} role="img" aria-label={label}>
    <LineIcon path={path} size={11} />
  </span>
)
