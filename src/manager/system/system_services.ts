import { registry } from '../../lib_base/controller/registry'
import { AppPermissionService } from '../../service/permission/app_permission_service'
import { PermissionHandlerAppPermissionService } from '../../service/permission/permission_handler_app_permission_service'
import { AppScreenAwakeService } from '../../service/screen/app_screen_awake_service'
import { GiftCatalogManager } from '../gift/gift_catalog_manager'
import { OwnGiftMessages } from '../gift/outside_room_gift_orders'
import { ImSessionManager } from '../im/im_session_manager'
import { UserLogUploadCoordinator } from '../log_upload/user_log_upload_coordinator'
import { UnitTemplateManager } from '../unit_template/unit_template_manager'

export const userLogUpload = {
  type: UserLogUploadCoordinator,
  create() {
    const coordinator = new UserLogUploadCoordinator()
    registry.find(ImSessionManager).incomingMessageInterceptor = coordinator.interceptIncomingMessage
    return coordinator
  },
}

export const appPermissions = {
  type: AppPermissionService,
  create: () => new PermissionHandlerAppPermissionService(),
}

export const appScreenAwake = { type: AppScreenAwakeService, create: () => new AppScreenAwakeService() }
export const unitTemplates = { type: UnitTemplateManager, create: () => UnitTemplateManager.instance }
export const giftCatalog = { type: GiftCatalogManager, create: () => GiftCatalogManager.instance }
export const ownGiftMessages = { type: OwnGiftMessages, create: () => new OwnGiftMessages() }
