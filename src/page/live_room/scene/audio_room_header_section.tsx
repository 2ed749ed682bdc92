import { LoadAssetImage } from '../../../lib_base/widgets/basic/load_image'
import { isTaken, seatsOf } from '../../../model/live_room/live_room_seats'
import type { Audio11SeatRoomViewData } from '../../../model/live_room/live_room_view_data'
import { showLiveRoomAnnouncementViewSheet } from '../live_room_announcement_view_sheet'
import { LiveRoomImage } from '../pieces/live_room_image'
import type { AudioRoomProps } from './audio_11_seat_room_scene'
import css from './audio_room_header_section.module.css'
import { comesLater } from './comes_later'

const ringColours = ['rgb(255 255 255 / 90%)', 'rgb(255 255 255 / 60%)', 'rgb(255 255 255 / 40%)']

/** Which room it is, who is there, and the way to other rooms. */
export function AudioRoomHeaderSection({ viewData, room, route }: AudioRoomProps) {
  const { summary, header, announcement } = viewData
  const { roomId } = summary
  const people = memberPreviewAvatarSources(viewData)
  return (
    <header class={css.header}>
      <button
        type="button"
        class={css.room}
        data-key={`live_room_header_room_home_button_${roomId}`}
        onClick={comesLater}
      >
        <span class={css.cover} data-key={`live_room_cover_${roomId}`}>
          <LiveRoomImage
            source={summary.coverUrl}
            placeholderStyle="avatar"
            placeholderLabel={header.roomName}
          />
        </span>
        <span class={css.names}>
          <strong data-key={`live_room_title_${roomId}`}>{header.roomName}</strong>
          <small data-key={`live_room_id_${roomId}`}>房间号：{roomId}</small>
        </span>
      </button>
      {announcement.trim() !== '' ? (
        <button
          type="button"
          class={css.badge}
          data-key={`live_room_header_announcement_button_${roomId}`}
          onClick={() => void showLiveRoomAnnouncementViewSheet(route, announcement)}
        >
          <AnnouncementIcon />
          公告
        </button>
      ) : (
        header.badgeText.trim() !== '' && (
          <span class={css.badge}>
            <AnnouncementIcon />
            <span>{header.badgeText}</span>
          </span>
        )
      )}
      {people.length > 0 && (
        <button
          type="button"
          class={css.people}
          data-key={`live_room_header_member_button_${roomId}`}
          aria-label="房间榜单"
          onClick={comesLater}
        >
          {people.map((source, at) => (
            <span
              key={source}
              style={{ borderColor: ringColours[at] }}
              data-key={`live_room_header_member_avatar_${roomId}_${at}`}
            >
              <LiveRoomImage source={source} placeholderStyle="avatar" />
            </span>
          ))}
        </button>
      )}
      <button
        type="button"
        class={css.menu}
        data-key={`live_room_top_menu_button_${roomId}`}
        aria-label="房间菜单"
        onClick={() => room.pager.toggleSwitchPanel()}
      >
        <LoadAssetImage url="assets/live_room/icons/audio_room_close_button.webp" />
      </button>
    </header>
  )
}

const AnnouncementIcon = () => (
  <LoadAssetImage class={css.icon} url="assets/live_room/icons/audio_room_announcement_icon.webp" />
)

/** Up to three of those who are there. */
function memberPreviewAvatarSources(room: Audio11SeatRoomViewData): readonly string[] {
  const { header, messageFeed } = room
  const seated = seatsOf(room)
    .filter(isTaken)
    .map(({ avatar, isHost }) => avatar.trim() || (isHost ? header.ownerAvatar : ''))
  const sources = [
    ...header.visitorAvatars,
    ...messageFeed.map(({ senderAvatar }) => senderAvatar),
    ...seated,
  ]
  const known = sources.map((source) => source.trim()).filter((source) => source !== '')
  return [...new Set(known)].slice(0, 3)
}
