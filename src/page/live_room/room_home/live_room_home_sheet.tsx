/*
 * Opens a bottom sheet on a room and fills it with a summary card, a host card for a voice room,
 * and the announcement when there is one. The caller's view data gives only the room id; the
 * content looks the room up in the pager by that id when it is drawn. The host card can lead on to
 * the user card, for which the visit is handed down through the components.
 */
import { XBottomDialogSheet } from '../../../lib_base/widgets/dialog/x_bottom_dialog_sheet'
import { XDialog } from '../../../lib_base/widgets/dialog/x_dialog'
import { LiveRoomUserProfileTarget } from '../../../model/live_room/people/live_room_user_profile_target'
import { isTaken, seatsOf } from '../../../model/live_room/room/live_room_seats'
import {
  Audio11SeatRoomViewData,
  type LiveRoomViewData,
} from '../../../model/live_room/room/live_room_view_data'
import { openUserCard } from '../people/open_user_card'
import { LiveRoomAvatar, LiveRoomImage } from '../pieces/live_room_image'
import type { VisitProps } from '../visit'
import css from './live_room_home_sheet.module.css'

/**
 * The sheet needs no more of a visit than this: the room for its data and checks, the route as the
 * page it opens on.
 */
type Visit = Pick<VisitProps, 'room' | 'route'>

/** What the room is about, and who has it. */
export const showLiveRoomHomeSheet = (visit: Visit, { summary: { roomId } }: LiveRoomViewData) =>
  XDialog.showBottomSheet<void>({
    page: visit.route,
    barrierLabel: '房间信息',
    builder: () => (
      <XBottomDialogSheet
        surfaceKey="live_room_home_sheet"
        borderRadius="20px 20px 0 0"
        header={
          <h2 class={css.title} data-key="live_room_home_title">
            房间信息
          </h2>
        }
        headerPadding={{ left: 20, top: 24, right: 20 }}
        bodyPadding={{ left: 20, top: 16, right: 20, bottom: 22 }}
      >
        <RoomHome {...visit} roomId={roomId} />
      </XBottomDialogSheet>
    ),
  })

/**
 * Takes the id instead of the view data, so what is shown is what the pager holds at the time of
 * drawing. When the pager no longer knows the room, the sheet keeps its title and has an empty
 * body.
 */
function RoomHome({ roomId, ...visit }: Visit & { readonly roomId: string }) {
  const viewData = visit.room.pager.roomOf(roomId)
  if (!viewData) return null
  const { summary, header } = viewData
  const announcement = viewData.announcement.trim()
  return (
    <div class={css.content} data-key="live_room_home_content">
      <section class={css.card} data-key={`live_room_home_summary_card_${roomId}`}>
        <span class={css.cover} data-key={`live_room_home_compact_cover_${roomId}`}>
          <LiveRoomImage
            source={summary.coverUrl}
            placeholderStyle="voice"
            placeholderLabel={header.roomName}
          />
        </span>
        <div class={css.words}>
          <strong data-key={`live_room_home_name_${roomId}`}>{header.roomName}</strong>
          <small data-key={`live_room_home_meta_${roomId}`}>{metaTextOf(viewData)}</small>
        </div>
      </section>
      {viewData instanceof Audio11SeatRoomViewData && <HostCard {...visit} viewData={viewData} />}
      {announcement !== '' && (
        <section class={css.announcement} data-key={`live_room_home_announcement_card_${roomId}`}>
          <h3>房间公告</h3>
          <p data-key={`live_room_home_announcement_${roomId}`}>{announcement}</p>
        </section>
      )}
    </div>
  )
}

/**
 * A voice room gives, for example, "语音厅 · 热度 320 · 麦位 4/11", with the taken seats counted from the
 * view data. Another type shows its tag, or the display name of its type when the tag is blank,
 * and no seats.
 */
function metaTextOf(viewData: LiveRoomViewData): string {
  const { summary, typeSpec } = viewData
  const isVoiceRoom = summary.preferredType === 'audio11Seat'
  const heat = summary.heatText.trim()
  const parts = [
    isVoiceRoom ? '语音厅' : summary.tagText.trim() || typeSpec.displayName,
    heat && `热度 ${heat}`,
    isVoiceRoom && `麦位 ${seatsOf(viewData).filter(isTaken).length}/${typeSpec.seatCount}`,
  ]
  // A blank heat leaves '' and a room without seats leaves false; both are dropped here, so no
  // separator stands alone.
  return parts.filter(Boolean).join(' · ')
}

function HostCard({ viewData, ...visit }: Visit & { readonly viewData: Audio11SeatRoomViewData }) {
  const { summary, header } = viewData
  const { roomId } = summary
  const onSeat = LiveRoomUserProfileTarget.fromSeat(viewData.hostSeat, false, 'roomHomeHost')
  // Each field falls back to the room header by itself, so a seat with a picture but no frame
  // keeps its picture and takes the owner's frame. The two strings use `||` because '' has to
  // count as missing; the snapshot is an object, so `??` is enough.
  const host = onSeat.copyWith({
    avatarAsset: onSeat.avatarAsset || header.ownerAvatar.trim(),
    avatarFrameUrl: onSeat.avatarFrameUrl || header.ownerAvatarFrameUrl.trim(),
    avatarFrameSnapshot: onSeat.avatarFrameSnapshot ?? header.ownerAvatarFrame,
  })
  // Without a user id there is no card to open, and outside a room that allows interactions it
  // must not open. The host is still shown then, with the button disabled.
  const canTap = host.hasUserId && visit.room.canUseRoomInteractions(roomId)
  return (
    <section class={css.card} data-key={`live_room_home_host_card_${roomId}`}>
      <button
        type="button"
        aria-label={host.nickname}
        disabled={!canTap}
        data-key={host.hasUserId ? `live_room_home_host_avatar_${roomId}_${host.userId}` : undefined}
        onClick={() => void openUserCard(visit, host)}
      >
        <LiveRoomAvatar
          size={44}
          avatar={host.avatarAsset}
          avatarFrameUrl={host.avatarFrameUrl}
          avatarFrame={host.avatarFrameSnapshot}
          name={host.nickname}
          scene="heroCompact"
        />
      </button>
      <b class={css.host}>{host.nickname}</b>
      <i class={css.role}>房主</i>
    </section>
  )
}
