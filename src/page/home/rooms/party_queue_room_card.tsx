/*
 * Draws one party room as a single large button: the cover on the left, then the name, the tag,
 * the members' pictures and the heat text. All of it comes from the room passed in; the card keeps
 * no state and fetches nothing itself. A tap anywhere on it ends in the caller's onTap.
 */
import type { LiveRoomPartyListItem } from '../../../model/live_room/lists/live_room_party_list'
import { HomeNetworkImage } from '../../common/images/home_network_image'
import { LiveRoomTag } from '../../common/live_room/live_room_tag'
import { FlameIcon } from '../flame_icon'
import css from './party_queue_room_card.module.css'

interface PartyQueueRoomCardProps {
  /**
   * Its roomId goes into the data-key of the card, cover, tag, avatars and heat, so cards in one
   * list stay distinguishable. Avatars are keyed by position, so two members with the same picture
   * address do not clash.
   */
  readonly room: LiveRoomPartyListItem
  /**
   * Called without the click event, so a handler cannot stop the event or read from it.
   */
  readonly onTap: () => void
}

/** What goes on in a room, and who is there. */
export const PartyQueueRoomCard = ({ room, onTap }: PartyQueueRoomCardProps) => (
  <button
    type="button"
    class={css.card}
    data-ink=""
    data-key={`party_queue_card_${room.roomId}`}
    onClick={() => onTap()}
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
        <LiveRoomTag text={room.tagText} barsKey={`party_queue_room_tag_lottie_${room.roomId}`} />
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
          <FlameIcon size={14} />
          {room.heatText}
        </span>
      </span>
    </span>
  </button>
)
