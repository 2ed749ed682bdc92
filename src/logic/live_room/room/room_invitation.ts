import { ImMessageIdentifier, liveRoomInviteBizType } from '../../../model/im/im_identifiers'
import type { LiveRoomViewData } from '../../../model/live_room/room/live_room_view_data'

export const liveRoomInvitationIdentifier = ImMessageIdentifier.sysNotify

/** The notice that asks somebody into the room: it tells of the room what a card does. */
export function liveRoomInvitationOf({ summary, header }: LiveRoomViewData) {
  const { roomId, roomName, preferredType: roomType } = summary
  const [coverAsset, heatText, tagText] = [summary.coverUrl, summary.heatText, summary.tagText].map((text) =>
    text.trim(),
  )
  const memberAvatarUrls = [header.ownerAvatar, ...header.visitorAvatars]
    .map((avatar) => avatar.trim())
    .filter((avatar) => avatar !== '')
    .slice(0, 4)
  const known = { coverAsset, heatText, tagText, memberAvatarUrls: memberAvatarUrls.join() }
  const query = new URLSearchParams({
    roomId: roomId.trim(),
    roomType,
    roomName: roomName.trim(),
    ...Object.fromEntries(Object.entries(known).filter((entry): entry is [string, string] => !!entry[1])),
  })
  return {
    content: 'Hi，我正在语音厅，赶快来找我一起玩吧！',
    button: { text: '立即点击进入', path: `/live-room?${query}` },
    bizType: liveRoomInviteBizType,
    extra: {
      roomId,
      roomName: roomName.trim() || '语音厅',
      roomType,
      coverAsset,
      heatText,
      tagText,
      memberAvatarUrls,
    },
  }
}
