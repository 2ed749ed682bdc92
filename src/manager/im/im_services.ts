import { registry } from '../../lib_base/controller/registry'
import { ImApiGateway } from '../../service/im/im_api_gateway'
import { ImProfileStore } from '../../service/im/im_profile_store'
import { InviteOrderImNotificationCoordinator } from '../invite_order/invite_order_im_notification_coordinator'
import { UserManager } from '../user/user_manager'

export const imApiGateway = { type: ImApiGateway, create: () => new ImApiGateway() }

export const imProfileStore = {
  type: ImProfileStore,
  create() {
    const users = registry.find(UserManager)
    const store = new ImProfileStore({ currentUserId: () => users.userId })
    users.hooks.clearImProfiles = () => store.clearCache()
    return store
  },
}

export const inviteOrderNotices = {
  type: InviteOrderImNotificationCoordinator,
  create: () => new InviteOrderImNotificationCoordinator(),
}
