/*
 * Combines a freshly told voice room with the one on screen, so that gaps in the news don't blank
 * out pictures or lists already visible. Only two voice rooms with the same id are combined;
 * otherwise the fresh room is returned untouched. A separate step puts the user's own avatar at
 * the head of the visitors.
 */
import { sanitizeLiveRoomMessageFeedOverride } from '../../../model/live_room/room/live_room_entry_preview'
import {
  Audio11SeatRoomViewData,
  type LiveRoomViewData,
} from '../../../model/live_room/room/live_room_view_data'
import type { LiveRoomSessionSnapshot } from '../../../model/live_room/session/live_room_session_snapshot'

/**
 * Text of nothing but spaces counts as left out. The chosen text is returned untrimmed.
 */
const either = (fresh: string, shown: string) => (fresh.trim() === '' ? shown : fresh)

/**
 * The room as the back end has just told it, with what it left out and the screen already shows. A preview only lends
 * its pictures.
 */
export function mergePreviewRoom(
  shown: LiveRoomViewData | undefined,
  fresh: LiveRoomViewData,
  isPreview: boolean,
): LiveRoomViewData {
  const areVoiceRooms = shown instanceof Audio11SeatRoomViewData && fresh instanceof Audio11SeatRoomViewData
  if (!areVoiceRooms || shown.summary.roomId !== fresh.summary.roomId) return fresh
  const { summary, header, promoCard } = fresh
  // An empty announcement replaces the shown one if the fresh room marks it as provided, or in a
  // preview. Otherwise emptiness means it was left out, and the old text stays.
  const isAnnouncementTold = isPreview || fresh.announcementProvided || fresh.announcement.trim() !== ''
  // A preview inherits no message feed or panel rows. Elsewhere these fall back only when absent:
  // an empty list counts as told and replaces the old one.
  const kept = isPreview ? undefined : shown
  return fresh.copyWith({
    summary: { ...summary, coverUrl: either(summary.coverUrl, shown.summary.coverUrl) },
    header: {
      roomName: header.roomName,
      badgeText: header.badgeText,
      ownerAvatar: either(header.ownerAvatar, shown.header.ownerAvatar),
      ownerAvatarFrameUrl: either(header.ownerAvatarFrameUrl, shown.header.ownerAvatarFrameUrl),
      ownerAvatarFrame: header.ownerAvatarFrame ?? shown.header.ownerAvatarFrame,
      visitorAvatars: header.visitorAvatars.length > 0 ? header.visitorAvatars : shown.header.visitorAvatars,
    },
    backgroundUrl: either(fresh.backgroundUrl, shown.backgroundUrl),
    announcement: isAnnouncementTold ? fresh.announcement : shown.announcement,
    promoCard: { ...promoCard, imageUrl: either(promoCard.imageUrl, shown.promoCard.imageUrl) },
    messageFeedOverride: sanitizeLiveRoomMessageFeedOverride(
      fresh.messageFeedOverride ?? kept?.messageFeedOverride,
    ),
    messagePanelItemsOverride: fresh.messagePanelItemsOverride ?? kept?.messagePanelItemsOverride,
  })
}

/** Who comes in sees their own face first among the visitors. */
export function withOwnAvatar(
  { room, selfUserId }: LiveRoomSessionSnapshot,
  user: { readonly userId: string; readonly avatar: string } | undefined,
): LiveRoomViewData {
  const avatar = user?.avatar.trim() ?? ''
  // An empty id never matches, so two unknown users aren't taken for the same person.
  const isSelf = selfUserId.trim() !== '' && selfUserId.trim() === user?.userId.trim()
  if (!(room instanceof Audio11SeatRoomViewData) || !isSelf || avatar === '') return room
  const known = room.header.visitorAvatars
  const others = known.map((other) => other.trim()).filter((other) => other !== '')
  // The set drops repeats but keeps the first place, which moves the own avatar to the front. With
  // own "me" and known a, me, b, c, d, the result is me, a, b, c.
  const visitorAvatars = [...new Set([avatar, ...others])].slice(0, 4)
  // Returns the same room object when the list is already right, so the caller gets no needless
  // copy.
  if (visitorAvatars.join('\n') === known.join('\n')) return room
  return room.copyWith({ header: { ...room.header, visitorAvatars } })
}
