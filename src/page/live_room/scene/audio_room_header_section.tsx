/*
 * Draws the top of a voice room: the room's cover and name, a badge or the way to the
 * announcement, a few faces, and the menu button. The faces come from the leaderboard or, when it
 * has none, from the people in the room, and either way they open the leaderboard sheet. Taps on
 * the room and on the announcement are checked when they happen and may end in a toast; the menu
 * button goes straight to the pager.
 */
import { AppToast } from '../../../lib_base/widgets/basic/app_toast'
import { LoadAssetImage } from '../../../lib_base/widgets/basic/load_image'
import { resolveLiveRoomLeaderboardPreviewAvatarSources } from '../../../model/live_room/lists/live_room_leaderboard'
import { isTaken, seatsOf } from '../../../model/live_room/room/live_room_seats'
import type { Audio11SeatRoomViewData } from '../../../model/live_room/room/live_room_view_data'
import { showLiveRoomLeaderboardSheet } from '../leaderboard/live_room_leaderboard_sheet'
import { showLiveRoomAnnouncementViewSheet } from '../live_room_announcement_view_sheet'
import { LiveRoomImage } from '../pieces/live_room_image'
import { showLiveRoomHomeSheet } from '../room_home/live_room_home_sheet'
import type { AudioRoomProps } from './audio_11_seat_room_scene'
import css from './audio_room_header_section.module.css'

/** Gold, silver and bronze for those who are ahead. */
const ringColours = {
  leaderboard: ['#ffc648', '#8bb6ff', '#c9895f'],
  member: ['rgb(255 255 255 / 90%)', 'rgb(255 255 255 / 60%)', 'rgb(255 255 255 / 40%)'],
}

/** Which room it is, who is there, and the way to other rooms. */
export function AudioRoomHeaderSection(props: AudioRoomProps) {
  const { viewData, room, route } = props
  const { summary, header, announcement } = viewData
  const { roomId } = summary
  // The same condition chooses `kind` and `people`, and they must agree: `kind` picks the ring
  // colours and goes into the data keys.
  const leaders = resolveLiveRoomLeaderboardPreviewAvatarSources(viewData)
  const kind = leaders.length > 0 ? 'leaderboard' : 'member'
  const people = leaders.length > 0 ? leaders : memberPreviewAvatarSources(viewData)
  // Asks only whether the entry's error says that the room is closed, so the sheet opens even
  // where interactions aren't allowed, unlike the announcement below.
  const showHome = () => {
    if (!room.entry.errorText.includes('已关播')) return void showLiveRoomHomeSheet(props, viewData)
    AppToast.show('房间已关播，暂时无法进入')
  }
  const showAnnouncement = () => {
    // Asked again at each tap, because the room may have changed since the header was drawn.
    if (room.canUseRoomInteractions(roomId))
      return void showLiveRoomAnnouncementViewSheet(route, announcement)
    AppToast.show('房间已关播，暂时无法查看公告')
  }
  // A room with an announcement gets a button; without one, the header's own badge text takes that
  // place and can't be tapped. When both are blank, nothing is drawn there. The faces are left out
  // as a whole when there are none, and with them the way to the leaderboard.
  return (
    <header class={css.header}>
      <button
        type="button"
        class={css.room}
        data-key={`live_room_header_room_home_button_${roomId}`}
        onClick={showHome}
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
          onClick={showAnnouncement}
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
          data-key={`live_room_header_${kind}_button_${roomId}`}
          aria-label="房间榜单"
          onClick={() => void showLiveRoomLeaderboardSheet(route, viewData)}
        >
          {people.map((source, at) => (
            <span
              key={at}
              style={{ borderColor: ringColours[kind][at] }}
              data-key={`live_room_header_${kind}_avatar_${roomId}_${at}`}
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
  // Visitors come first, then the senders of messages, then those on seats, so seats matter only
  // when the others give fewer than three pictures.
  const { header, messageFeed } = room
  // A host without a picture on the seat borrows the owner's from the header. Anyone else without
  // one gives '', which is dropped below.
  const seated = seatsOf(room)
    .filter(isTaken)
    .map(({ avatar, isHost }) => avatar.trim() || (isHost ? header.ownerAvatar : ''))
  const sources = [
    ...header.visitorAvatars,
    ...messageFeed.map(({ senderAvatar }) => senderAvatar),
    ...seated,
  ]
  // Blanks go before the cut, or they would use up places. The trim comes before the Set, so that
  // the same address with a space around it counts once.
  const known = sources.map((source) => source.trim()).filter((source) => source !== '')
  // A Set keeps the order of first appearance: visitors a and b, sender a and seats c and d give
  // a, b, c. Three is also the number of ring colours.
  return [...new Set(known)].slice(0, 3)
}
