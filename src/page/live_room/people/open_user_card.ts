/*
 * Leads from a tap on a person to whatever the user then does with them. The target is first
 * matched with the room into a card, which says who the person is and whether the user may manage
 * them. The profile sheet then returns one action, and the switch opens a page, follows the
 * person, or goes on to the gift sheet or `manageUser`. A sheet closed without a choice ends it
 * there.
 */
import { openPage } from '../../../lib_base/routers/open_page'
import { AppToast } from '../../../lib_base/widgets/basic/app_toast'
import { roomUserCard } from '../../../logic/live_room/room/room_user_card'
import { showLiveRoomGiftSheet } from '../../../manager/gift/gift_sheet'
import { ImChatProfile } from '../../../model/im/im_chat_profile'
import { ImChatRouteArgs } from '../../../model/im/im_chat_route_args'
import type { LiveRoomUserProfileTarget } from '../../../model/live_room/people/live_room_user_profile_target'
import type { VisitProps } from '../visit'
import { manageUser } from './manage_user'
import { showLiveRoomUserProfileSheet } from './user_profile_sheet'

/** Shows somebody's card, and does what the user chooses there. Every way to a person in a room leads here. */
export async function openUserCard(
  { room, route }: Pick<VisitProps, 'room' | 'route'>,
  target: LiveRoomUserProfileTarget,
): Promise<void> {
  // Comes before the card is built, since each action below needs an id to work with.
  if (!target.hasUserId) return AppToast.show('缺少用户信息')
  const card = roomUserCard(room, target)
  const { person, canManage } = card
  const userId = person.userId.trim()
  switch (await showLiveRoomUserProfileSheet(route, person, { showManageAction: canManage })) {
    case 'openProfile':
      return openPage('/companion/space', { userId })
    case 'followUser':
      await room.moderation.followUserById(userId)
      return
    case 'messageUser':
      return openPage('/chat/detail', chatWith(person))
    case 'sendGift': {
      const { gifts } = room
      const args = { counter: gifts, receivers: gifts.receivers, initialReceiverId: userId }
      return showLiveRoomGiftSheet(args, { page: route })
    }
    case 'reportUser':
      await openPage('/report', { targetType: 'user', targetId: userId, scene: 'userSpace' })
      return
    case 'openManageActions':
      // The first sheet has already given its result here, so the manage sheet follows it. The
      // same card is handed on, which keeps person and seat as they were when it was built.
      return manageUser(route, room, card)
  }
}

/** The chat shows the person as the room knows them, until it has loaded who they are. */
function chatWith(person: LiveRoomUserProfileTarget): ImChatRouteArgs {
  // The trimmed id goes into both the profile and the arguments, so the two name the same person.
  const targetUserId = person.userId.trim()
  const profile = ImChatProfile.standIn(targetUserId).copyWith({
    nickname: person.displayName,
    avatar: person.avatarAsset,
    avatarFrame: person.avatarFrameUrl,
    avatarFrameSnapshot: person.avatarFrameSnapshot,
  })
  return new ImChatRouteArgs({ targetUserId, profile })
}
