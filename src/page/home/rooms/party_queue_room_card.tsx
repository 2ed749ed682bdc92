import type { LiveRoomPartyListItem } from '../../../model/live_room/live_room_party_list'
import { HomeNetworkImage } from '../../common/images/home_network_image'
import { LiveRoomTag } from '../../common/live_room/live_room_tag'
import css from './party_queue_room_card.module.css'

interface PartyQueueRoomCardProps {
  readonly room: LiveRoomPartyListItem
  readonly onTap: () => void
}

/** What goes on in a room, and who is there. */
export const PartyQueueRoomCard = ({ room, onTap }: PartyQueueRoomCardProps) => (
  <button
    type="button"
    class={css.card}
    data-ink=""
    data-key={`party_queue_card_${room.roomId}`}
    onClick={onTap}
  >
    <HomeNetworkImage
      url={room.coverUrl}
      width={80}
      height={80}
      borderRadius={10}
      dataKey={`party_queue_cover_${room.roomId}`}
      errorKeySuffix={`party_queue_cover_${room.roomId}`}
      placeholderStyle="voice"
      placeholderForBlank
    />
    <span class={css.facts}>
      <b class={css.name}>{room.roomName}</b>
      <span data-key={`party_queue_room_tag_${room.roomId}`}>
        <LiveRoomTag text={room.tagText} />
      </span>
      <span class={css.people}>
        <span class={css.avatars}>
          {room.memberAvatarUrls.map((url, at) => (
            <HomeNetworkImage
              key={at}
              url={url}
              width={24}
              height={24}
              circular
              dataKey={`party_queue_avatar_${room.roomId}_${at}`}
              placeholderStyle="avatar"
              placeholderForBlank
            />
          ))}
        </span>
        <span class={css.heat} data-key={`party_queue_heat_${room.roomId}`}>
          <svg viewBox="0 0 14 14" aria-label="热度">
            <path d="M7.6.8c.4 2-.5 3-1.5 4.1C5 6.1 3 7.4 3 9.6A3.9 3.9 0 0 0 7 13.4a3.9 3.9 0 0 0 4-3.9c0-1.6-.7-2.7-1.4-3.6-.1.9-.5 1.5-1.1 1.9.3-2.5-.1-5.3-.9-7z" />
          </svg>
          {room.heatText}
        </span>
      </span>
    </span>
  </button>
)
