/*
 * Draws a row of voice rooms, with a cover, a name and small member pictures for each. The strip
 * turns the list into cards and binds each card's tap to its room, so a card needn't pass the room
 * back. An empty list would still draw the empty strip, so the caller has to leave it out.
 */
import type { SkillCompanionVoiceRoom } from '../../model/skill_companion/skill_companion_list_models'
import { HomeNetworkImage } from '../common/images/home_network_image'
import css from './skill_companion_voice_room_strip.module.css'

interface SkillCompanionVoiceRoomStripProps {
  readonly rooms: readonly SkillCompanionVoiceRoom[]
  /**
   * The result is unknown because it is ignored, so a handler may return a promise or nothing.
   */
  readonly onTap: (room: SkillCompanionVoiceRoom) => unknown
}

/**
 * Cards are keyed by room id, so they follow their room when the order changes; ids must be unique
 * within the list.
 */
export const SkillCompanionVoiceRoomStrip = ({ rooms, onTap }: SkillCompanionVoiceRoomStripProps) => (
  <div class={css.strip} data-key="skill_companion_voice_rooms">
    {rooms.map((room) => (
      <SkillCompanionVoiceRoomCard key={room.roomId} room={room} onTap={() => onTap(room)} />
    ))}
  </div>
)

interface SkillCompanionVoiceRoomCardProps {
  readonly room: SkillCompanionVoiceRoom
  readonly onTap: () => unknown
}

/**
 * Member pictures are left out altogether when there are none, so no empty row remains. They are
 * keyed by position because the same address may occur twice. Their error keys use the position
 * too, and so repeat from one room to the next.
 */
const SkillCompanionVoiceRoomCard = ({ room, onTap }: SkillCompanionVoiceRoomCardProps) => (
  <button
    type="button"
    class={css.room}
    data-ink=""
    data-key={`skill_companion_voice_room_${room.roomId}`}
    onClick={() => void onTap()}
  >
    <HomeNetworkImage
      url={room.coverUrl}
      width={130}
      height={130}
      placeholderStyle="voice"
      placeholderLabel={room.displayName}
      errorKeySuffix={`skill_companion_voice_${room.roomId}`}
      placeholderForBlank
    />
    <span class={css.words}>
      <b>{room.displayName}</b>
      {room.memberAvatarUrls.length > 0 && (
        <span class={css.members}>
          {room.memberAvatarUrls.map((url, at) => (
            <HomeNetworkImage
              key={at}
              url={url}
              width={14}
              height={14}
              circular
              placeholderStyle="avatar"
              errorKeySuffix={`skill_companion_room_avatar_${at}`}
            />
          ))}
        </span>
      )}
    </span>
  </button>
)
