import { openPage } from '../../../lib_base/routers/open_page'
import { AppToast } from '../../../lib_base/widgets/basic/app_toast'
import { roomUserCard } from '../../../logic/live_room/room/room_user_card'
import { showLiveRoomGiftSheet } from '../../../manager/gift/gift_sheet'
import { ImChatProfile } from '../../../model/im/im_chat_profile'
import { ImChatRouteArgs } from '../../../model/im/im_chat_route_args'
import type { LiveRoomUserProfileTarget } from '../../../model/live_room/live_room_user_profile_target'
import { comesLater } from '../scene/comes_later'
import type { VisitProps } from '../visit'
import { showLiveRoomUserProfileSheet } from './user_profile_sheet'

/** Shows somebody's card, and does what the user chooses there. Every way to a person in a room leads here. */
export async function openUserCard(
  { room, route }: Pick<VisitProps, 'room' | 'route'>,
  target: LiveRoomUserProfileTarget,
): Promise<void> {
  if (!target.hasUserId) return AppToast.show('缺少用户信息')
  const { person, canManage } = roomUserCard(room, target)
  const action = await showLiveRoomUserProfileSheet(route, person, { showManageAction: canManage })
  if (!action || !route.isOpen) return
  const userId = person.userId.trim()
  switch (action) {
    case 'openProfile':
      return void openPage('/companion/space', { userId })
    case 'messageUser':
      return void openPage('/chat/detail', chatWith(person))
    case 'reportUser':
      return void openPage('/report', { targetType: 'user', targetId: userId, scene: 'userSpace' })
    case 'sendGift': {
      const { gifts } = room
      const counter = { counter: gifts, receivers: gifts.receivers, initialReceiverId: userId }
      return showLiveRoomGiftSheet(counter, { page: route })
    }
    case 'followUser':
    case 'openManageActions':
      return comesLater()
  }
}

/** Until the chat has asked who that is. */
const chatWith = (person: LiveRoomUserProfileTarget): ImChatRouteArgs => {
  const userId = person.userId.trim()
  return new ImChatRouteArgs({
    targetUserId: userId,
    profile: ImChatProfile.standIn(userId).copyWith({
      nickname: person.displayName,
      avatar: person.avatarAsset,
      avatarFrame: person.avatarFrameUrl,
      avatarFrameSnapshot: person.avatarFrameSnapshot,
    }),
  })
}
